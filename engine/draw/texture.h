// Pictures in memory: read from PNG and JPEG, changed pixel by pixel, drawn into by cameras, written as PNG.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/draw/color.h"

namespace engine {

// A picture that cannot be read; the text says why.
struct PictureError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Texture {
 public:
  // What its pixels are at first. ANYTHING is for whoever writes each of them anyway.
  enum class Start { TRANSPARENT, ANYTHING };

  Texture(int width, int height, std::string name = {}, Start start = Start::TRANSPARENT);
  virtual ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  // PNG or JPEG, told by their first bytes. Damaged data raise a PictureError.
  static std::shared_ptr<Texture> Decode(std::span<const uint8_t> file, std::string name = {});
  static std::shared_ptr<Texture> Load(const std::string& path);

  int Width() const { return width_; }
  int Height() const { return height_; }
  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }

  // Row 0 is the lowest. Reading beyond an edge gives the pixel at the edge; writing there changes nothing.
  Color GetPixel(int x, int y) const;
  void SetPixel(int x, int y, const Color& color);
  void Fill(int x, int y, int width, int height, const Color& color);
  std::shared_ptr<Texture> Copy(int x, int y, int width, int height) const;

  // The pixels as they lie in memory, the top row first. Whoever writes says so with Changed.
  const Pixel* Pixels() const { return pixels_.get(); }
  Pixel* Pixels() { return pixels_.get(); }
  void Changed() { ++version_; }
  unsigned Version() const { return version_; }

  std::string EncodePng(bool isHurried = false) const;  // see PngWriter
  void SavePng(const std::string& path) const;  // in a hurry; a file that cannot be written raises a PictureError

  // Frees the pixels: from now on it is a single transparent one.
  void Release();

  // What a painter keeps beside the picture: its copy on the graphics card, its smaller versions.
  struct Companion {
    virtual ~Companion() = default;
  };
  mutable std::unique_ptr<Companion> deviceCopy, reductions;

 private:
  std::span<const Pixel> All() const { return {pixels_.get(), static_cast<size_t>(width_) * height_}; }

  int width_, height_;
  std::string name_;
  std::unique_ptr<Pixel[]> pixels_;
  unsigned version_ = 0;
};

// One that cameras draw into. Its pixels can be read as soon as the camera has drawn.
class RenderTexture final : public Texture {
 public:
  using Texture::Texture;
};

}  // namespace engine
