/*
 * Keeps the pixels of decoded pictures, by a hash of the file's bytes, and fills a new texture
 * from them when the same bytes come again. One lock guards the store, but it is not held while a
 * file is decoded or a kept picture is copied out, so threads do not wait for each other's
 * decoding.
 */
#include "tools/drive/known_pictures.h"

#include <algorithm>
#include <mutex>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace drive {

using namespace engine;

std::shared_ptr<Texture> DecodeOnce(std::span<const uint8_t> file, std::string name) {
  constexpr std::size_t MOST_PIXELS = 80'000'000;
  struct Known {
    int width, height;
    std::vector<Pixel> pixels;
  };
  static std::mutex lock;
  static std::unordered_map<std::size_t, std::shared_ptr<const Known>> pictures;
  static std::size_t pixels = 0;

  const std::size_t key =
      std::hash<std::string_view>()({reinterpret_cast<const char*>(file.data()), file.size()}) ^ file.size();
  std::shared_ptr<const Known> known;
  {
    const std::lock_guard guard(lock);
    if (const auto found = pictures.find(key); found != pictures.end()) known = found->second;
  }
  if (known) {
    auto copy = std::make_shared<Texture>(known->width, known->height, std::move(name));
    std::ranges::copy(known->pixels, copy->Pixels());
    return copy;
  }
  std::shared_ptr<Texture> decoded = Texture::Decode(file, std::move(name));
  const std::size_t count = static_cast<std::size_t>(decoded->Width()) * decoded->Height();
  const std::lock_guard guard(lock);
  // The store is emptied as a whole: with 79 million pixels kept, a picture of 2 million clears it
  // and leaves the count at 2 million. Who still copies from an entry holds it by his own pointer.
  if ((pixels += count) > MOST_PIXELS) {
    pictures.clear();
    pixels = count;
  }
  const Pixel* first = decoded->Pixels();
  pictures[key] = std::make_shared<const Known>(
      Known{decoded->Width(), decoded->Height(), std::vector<Pixel>(first, first + count)});
  return decoded;
}

}  // namespace drive
