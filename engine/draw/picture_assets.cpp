#include "engine/draw/picture_assets.h"

#include <cstdlib>

#include "engine/bundles/asset_bundle.h"
#include "engine/draw/renderers.h"

namespace engine {

namespace {

std::span<const uint8_t> BytesOf(const AssetSource& source) {
  return {reinterpret_cast<const uint8_t*>(source.bytes.data()), source.bytes.size()};
}

float NumberIn(const JsonNode& node, float otherwise) {
  std::string text(node.Value());
  return text.empty() ? otherwise : std::strtof(text.c_str(), nullptr);
}

}  // namespace

void RegisterPictureAssets() {
  RegisterAssetType<Texture>({.kinds = {"picture"},
                              .make = [](AssetSource& source) { return Texture::Decode(BytesOf(source), source.name); },
                              .anyThread = true,
                              .empty = [](Texture& texture) { texture.Release(); }});
  RegisterAssetType<SpriteImage>({.kinds = {"picture"}, .make = [](AssetSource& source) {
                                    auto sprite = std::make_shared<SpriteImage>();
                                    sprite->name = source.name;
                                    sprite->texture = source.bundle->LoadAsset<Texture>(source.name);
                                    const JsonNode& borders = source.entry["borders"];
                                    sprite->borders = {NumberIn(borders[0], 0), NumberIn(borders[1], 0),
                                                       NumberIn(borders[2], 0), NumberIn(borders[3], 0)};
                                    sprite->pixelsPerUnit = NumberIn(source.entry["pixelsPerUnit"], 100);
                                    return sprite;
                                  }});
}

}  // namespace engine
