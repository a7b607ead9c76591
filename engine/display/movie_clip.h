// Clips: sprites with frames, made by code or from a symbol of the artwork.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/display/display_object.h"

namespace engine {

struct Symbol;
class SymbolParts;

class MovieClip : public Sprite {
 public:
  MovieClip();  // empty, one frame
  explicit MovieClip(std::shared_ptr<const Symbol> symbol);
  ~MovieClip() override;

  int totalFrames() const;
  int currentFrame() const { return frame_; }  // from 1
  // A new clip of several frames plays, at 60 frames a second, and begins again after the last.
  void Play() { isPlaying_ = true; }
  void Stop() { isPlaying_ = false; }
  void StopAll();  // with every clip inside
  bool IsPlaying() const { return isPlaying_; }

  // Numbers outside the clip's frames go to the nearest; an unknown label changes nothing. Parts that are clips keep
  // their own frames, and what code has done to a part stays.
  void gotoAndStop(int frame);
  void gotoAndStop(std::string_view label);

  void Advance(int frames) override;

 protected:
  void PaintOwn(Painter& painter, const Matrix& matrix, const Look& look) override;
  std::optional<Rectangle> OwnExtent(const Matrix& matrix) const override;
  std::shared_ptr<DisplayObject> GrowPart(std::string_view part, bool isText) override;
  const std::shared_ptr<const Symbol>& GetSymbol() const { return symbol_; }
  void ShowFrame(int frame);

 private:
  std::shared_ptr<const Symbol> symbol_;
  std::unique_ptr<SymbolParts> parts_;
  int frame_ = 1;
  bool isPlaying_ = false;
};

// Stretched along its symbol's grid: the corners keep their size.
class Scale9MovieClip : public MovieClip {
 public:
  using MovieClip::MovieClip;

 protected:
  void PaintOwn(Painter& painter, const Matrix& matrix, const Look& look) override;
};

}  // namespace engine
