/*
 * Turns messages into alerts with link buttons, rows of tags or pictures. CreateWithLinks makes
 * the alert and its buttons for all of them, and the bodies are added to it afterwards. The tag
 * alerts are coroutines that load their row's template first; the Skarvel alert returns at once.
 */
#include "game/ui/chrome/message_alerts.h"

#include "engine/canvas/canvas_rect.h"
#include "game/models/profile/player_tags.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"

namespace game {
namespace {

Alert& CreateWithLinks(const std::string& title, const std::string& message, const std::vector<ButtonLinkInfo>& links,
                       const std::string& closeLabel, CanvasAlert::Callback callback) {
  std::vector<AlertButton> buttons;
  for (const ButtonLinkInfo& link : links) {
    // The number is the count of buttons before this one goes in: two links give 0 and 1, and the
    // closing button comes after them.
    buttons.push_back({link.Name, AlertButtonStyle::DARK_BROWN_1, static_cast<int>(buttons.size())});
  }
  buttons.push_back(AlertButton::Close(closeLabel));
  return Alert::Create(title, message, std::move(callback), buttons);
}

Task<std::shared_ptr<SceneTemplate>> LoadTagTemplate(const char* name) {
  return AlertPictures::LoadBehindShade({"canvas/tag", name});
}

// Each call adds a new body and copies the template into its "Place", so one loaded template
// serves any number of tags.
SceneObject& AddTagRow(Alert& alert, const SceneTemplate& original) {
  return AlertPictures::CopyInto(*alert.AddBody("AlertTagRow").Find("Place"), original);
}

}  // namespace

// The parameters are taken by value because the coroutine uses them after it has been suspended;
// references could by then point to things that are gone.
Task<Handle<Alert>> TagGetAlert::CreateAsync(std::string title, std::string message, std::vector<TagDetailModel> tags,
                                             std::vector<ButtonLinkInfo> links, CanvasAlert::Callback callback) {
  // Loading comes before the alert is created, so a load that raises leaves no half-filled alert
  // on the screen.
  const auto original = co_await LoadTagTemplate("TagCell");
  Alert& alert = CreateWithLinks(title, message, links, AlertLabel::CLOSE, std::move(callback));
  for (const TagDetailModel& tag : tags) {
    auto& cell = AddTagRow(alert, *original).GetOrAddComponent<TagCell>();
    cell.Initialize(nullptr);
    // The row is for looking at: its button is taken out of raycasts.
    cell.UIButton().SetRaycast(false);
    cell.Display(&tag, false, false, true);
    cell.SetProfileTagNumber(std::nullopt);
    cell.SetIsNew(false);
  }
  co_return &alert;
}

// Differs from the other overload in its source and its row: the words, links and tags all come
// from one message, and a TagLabel shows the tag in place of a TagCell.
Task<Handle<Alert>> TagGetAlert::CreateAsync(ResultMessageModel message, CanvasAlert::Callback callback) {
  const auto original = co_await LoadTagTemplate("TagLabel");
  Alert& alert =
      CreateWithLinks(message.Title, message.Text, message.ButtonInfos, AlertLabel::CLOSE, std::move(callback));
  for (const TagModel& tag : message.PlayerTags) {
    AddTagRow(alert, *original).GetOrAddComponent<TagLabel>().UpdateTag(&tag, 15, 38);
  }
  co_return &alert;
}

Task<Handle<Alert>> AlertsFactory::CreateLevelUpTagAlert(const TagDetailModel& tag, CanvasAlert::Callback callback) {
  // This is no coroutine itself: the tag is copied into the vector before the call returns, so the
  // caller's reference need not outlive it.
  return TagGetAlert::CreateAsync("グレードアップ！", "タグがグレードアップしました！", {tag}, {}, std::move(callback));
}

Alert& SkarvelAlert::Create(const ResultMessageModel& message, const std::string& closeLabel,
                            CanvasAlert::Callback callback) {
  // The caller chooses the closing label here, where the tag alerts use AlertLabel::CLOSE.
  Alert& alert = CreateWithLinks(message.Title, message.Text, message.ButtonInfos, closeLabel, std::move(callback));
  AlertBodies::ShowPicture(alert.AddBodyTop("SkarvelDecoration"), {"sprite/alert_skarvel", "header_decoration"});
  if (message.Type == ResultMessageType::SKARVEL_START_ROUND) {
    AlertBodies::ShowPicture(alert.AddBody("SkarvelTicket"), {"sprite/alert_skarvel", "ticket"});
  }
  return alert;
}

}  // namespace game
