/*
 * Registers how bundle entries of kind "picture" become a Texture or a SpriteImage. A texture is
 * decoded from the entry's bytes, while a sprite loads the texture of its own name from the same
 * bundle and adds borders and scale from its index entry. Either can also be made up from a name
 * alone, as a plate that shows it.
 */
#include "engine/draw/picture_assets.h"

#include <cstdlib>

#include "engine/bundles/asset_bundle.h"
#include "engine/draw/renderers.h"

namespace engine {

namespace {

// Only a view: it holds as long as source.bytes is neither changed nor destroyed.
std::span<const uint8_t> BytesOf(const AssetSource& source) {
  return {reinterpret_cast<const uint8_t*>(source.bytes.data()), source.bytes.size()};
}

// An empty value gives otherwise, but text that does not begin with a number gives 0, as strtof
// does.
float NumberIn(const JsonNode& node, float otherwise) {
  std::string text(node.Value());
  return text.empty() ? otherwise : std::strtof(text.c_str(), nullptr);
}

// A plate with the picture's name on it, in a colour of its own.
std::shared_ptr<Texture> MakeUpPicture(const std::string& name) {
  constexpr int SIZE = 256;
  auto picture = std::make_shared<Texture>(SIZE, SIZE, name);
  // FNV-1a, so a name has the same colour in every run. The cast keeps the result independent of
  // whether char is signed.
  uint32_t hash = 2166136261u;
  for (char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  // Takes eight bits of the hash to between 0.3 and 0.55, so no plate gets very bright: 51 gives
  // 0.3 + 0.2 * 0.25 = 0.35.
  const auto part = [&](int shift) { return 0.3f + static_cast<float>(hash >> shift & 255) / 255.0f * 0.25f; };
  picture->Fill(0, 0, SIZE, SIZE, {part(0), part(8), part(16), 1});
  const TextRun run{.text = name, .size = 34, .color = Color::FromHex(0xFBF3E2)};
  const TextLayout layout = LayOutText({&run, 1}, {.width = SIZE - 24, .wraps = true, .align = TextAlign::CENTER});
  // The 24 pixels taken off the width come back as 12 on either side. A layout 40 high starts at
  // (256 - 40) / 2 = 108.
  DrawText(*PaintInto(*picture), layout, Matrix::Moved(12, (SIZE - layout.height) / 2));
  return picture;
}

}  // namespace

void RegisterPictureAssets(PictureDecoder decode) {
  RegisterAssetType<Texture>(
      {.kinds = {"picture"},
       .make = [decode = std::move(decode)](AssetSource& source) { return decode(BytesOf(source), source.name); },
       .anyThread = true,
       .empty = [](Texture& texture) { texture.Release(); },
       .makeUp = [](const std::string& name, const std::string&) { return MakeUpPicture(name); }});
  RegisterAssetType<SpriteImage>({.kinds = {"picture"},
                                  .make =
                                      [](AssetSource& source) {
                                        auto sprite = std::make_shared<SpriteImage>();
                                        sprite->name = source.name;
                                        // The name is the same but the type is not, so this leads
                                        // to the registration above and not back into this
                                        // function.
                                        sprite->texture = source.bundle->LoadAsset<Texture>(source.name);
                                        const JsonNode& borders = source.entry["borders"];
                                        sprite->borders = {NumberIn(borders[0], 0), NumberIn(borders[1], 0),
                                                           NumberIn(borders[2], 0), NumberIn(borders[3], 0)};
                                        sprite->pixelsPerUnit = NumberIn(source.entry["pixelsPerUnit"], 100);
                                        return sprite;
                                      },
                                  .makeUp =
                                      [](const std::string& name, const std::string&) {
                                        // Borders and pixelsPerUnit keep the defaults of
                                        // SpriteImage, as there is no index entry to read.
                                        auto sprite = std::make_shared<SpriteImage>();
                                        sprite->name = name;
                                        sprite->texture = MakeUpPicture(name);
                                        return sprite;
                                      }});
}

}  // namespace engine
