// The menu of the card box's hub, on a copy of the template "CardBoxTop". It asks nobody.
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "engine/run/component.h"
#include "engine/run/signal.h"
#include "game/definitions/app/screens.h"
#include "game/definitions/cards/meta_card.h"

namespace game {

class HelperModel;

// On a button's node, which may list a "NewBadge", a "StatusLabelView" and places for thumbnails.
class CardBoxTopButtonView : public Component {
 public:
  void Initialize(Content::Name destination, std::function<void(Content::Name)> tapCallback);
  void UpdateHighlight(bool isHighlighted);
  void UpdateNewIcon(bool isNew);
  void UpdateMaintenance(std::optional<std::string_view> message);  // it is grey then, but still takes taps
  void UpdateHelper(Tribe tribe, const MetaCard& card, const SceneObject& thumbnailTemplate);

 private:
  SceneObject* Part(std::string_view name) const;
};

class CardBoxTopView : public Component {
 public:
  void Initialize(bool hasBonus,
                  const std::function<void(Content::Name)>& tapCallback);     // a bonus needs room at the top
  void UpdateMaintenance(bool isNew, std::optional<std::string_view> title);  // of the database of decks
  void UpdateHelpers(const HelperModel& helpers, const SceneObject& thumbnailTemplate);
  float ScrollY() const;
  void SetScrollY(float y);

 private:
  template <class T>
  T& Part(std::string_view name) const;
  void UpdateHighlights();

  std::map<Content::Name, Handle<CardBoxTopButtonView>> buttons_;
  Subscription highlights_;
};

}  // namespace game
