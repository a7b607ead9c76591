// How thumbnails are put together from symbols. Each of these bears with artwork that is not loaded.
#pragma once

#include "game/services/assets/linkage_swf.h"

namespace game {

inline std::shared_ptr<MovieClip> PieceSymbol(std::string_view name) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, name);
}
inline std::shared_ptr<MovieClip> ItemSymbol(std::string_view name) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, name);
}

inline std::shared_ptr<MovieClip> SymbolOrBlank(const LinkageSWF::Entry& artwork, std::string_view name) {
  auto clip = LinkageSWF::CreateMovieClip(artwork, name);
  return clip ? clip : std::make_shared<MovieClip>();
}

// Of a clip whose first frame is empty and whose others are labelled with what they spell. Null when it has no such.
inline std::shared_ptr<MovieClip> NameArtwork(std::shared_ptr<MovieClip> names, std::string_view label) {
  if (!names) return nullptr;
  names->gotoAndStop(1);
  names->gotoAndStop(label);
  return names->currentFrame() > 1 ? names : nullptr;
}

// Never null: a blank clip gets a blank part.
inline std::shared_ptr<MovieClip> PartOf(DisplayObjectContainer& clip, std::string_view name) {
  auto part = clip.GetMovieClip(name);
  return part ? part : clip.AddChild(std::make_shared<MovieClip>());
}

template <class T>
std::shared_ptr<T> AddAt(DisplayObjectContainer& parent, std::shared_ptr<T> child, float x, float y) {
  if (!child) return nullptr;
  child->x = x, child->y = y;
  return parent.AddChild(std::move(child));
}

// What the view shows then lies around that point of its parent.
inline void CentreAt(DisplayObject& view, float x, float y) {
  const Rectangle extent = view.GetBounds(view.parent());
  view.x += x - (extent.x + extent.width / 2);
  view.y += y - (extent.y + extent.height / 2);
}

template <class T>
std::shared_ptr<T> Untouchable(std::shared_ptr<T> clip) {
  if (clip) clip->mouseEnabled = clip->mouseChildrenEnabled = false;
  return clip;
}

template <class T>
void RemoveClip(std::shared_ptr<T>& clip) {
  if (const auto removed = std::exchange(clip, nullptr)) removed->RemoveFromParent();
}

}  // namespace game
