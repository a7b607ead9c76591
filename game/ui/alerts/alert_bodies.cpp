/*
 * Fills the body of an alert with ready-made content: amounts with icons, pictures, table rows,
 * plain text, links and the birthday choice. A function typically has the alert copy a template,
 * then finds nodes of the copy by name and writes texts, colours or tap actions into them, so the
 * node names must match the templates. Pictures load in the background and are released together
 * with the node that shows them.
 */
#include "game/ui/alerts/alert_bodies.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/controls.h"
#include "game/base/scene_objects.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game::AlertBodies {
namespace {

// Dismisses first, so that an alert opened by the action does not come to lie over this one. The
// alert's own callback is not run, and whoever awaits it gets CLOSE. Holding a reference is enough
// while the action sits on a button inside that alert.
Action AfterDismissing(Alert& alert, Action action) {
  return [&alert, action = std::move(action)] {
    alert.Dismiss();
    if (action) action();
  };
}

void SetUpPulldown(SceneObject& pulldown, int value, Action tapped) {
  // A year of 0 leaves the field blank; a month of 5 shows 5.
  NodeAt<CanvasText>(pulldown, "Value").text = value < 1 ? "" : NumberText(value);
  pulldown.GetComponent<Button>()->onClick = std::move(tapped);
}

void LoadPicture(SceneObject& place, const AssetName& name, SceneObject* indicator) {
  place.AddComponent<CanvasRawImage>();
  MaterialImage& image = place.AddComponent<MaterialImage>();
  image.indicator = indicator;
  // The trigger holds the load, so it is released with the node even if the alert closes while the
  // picture is still on its way.
  SceneObjectUtils::AddDestroyTrigger(place, [load = image.Load(name.Bundle, name.Asset)] { ReleaseMaterial(load); });
}

}  // namespace

void AddCoin(Alert& alert, const AssetName& icon, long long amount, const Color& color, Amount kind) {
  SceneObject& body = alert.AddBody("CoinIconView");
  CanvasText& label = NodeAt<CanvasText>(body, "Label");
  label.text = NumberText(amount);
  label.color = color;
  NodeAt(body, "Each").SetActive(kind == Amount::EACH);
  // No indicator is given, so nothing marks the icon's place as loading.
  LoadPicture(*body.Find("Icon"), icon, nullptr);
}

// Takes any object with a node "Picture", not just a body made by AddPicture.
void ShowPicture(const SceneObject& body, const AssetName& picture) {
  LoadPicture(*body.Find("Picture"), picture, body.Find("Indicator"));
}

void AddPicture(Alert& alert, const AssetName& picture) {
  ShowPicture(alert.AddBody("AlertPicture"), picture);
}

// Both rows are added even when an amount is 0.
void AddProceeds(Alert& alert, long long gold, long long reverseCoin, Amount kind) {
  AddCoin(alert, AssetNameTable::CoinIcon("gold"), gold, CorvaneText::COLOR_GOLD_DARK, kind);
  AddCoin(alert, AssetNameTable::CoinIcon("reverse_coin"), reverseCoin, CorvaneText::COLOR_REVERSE_COIN, kind);
}

void AddRuleRow(Alert& alert, const std::string& title, const std::string& detail) {
  if (detail.empty()) return;
  const SceneObject& row = alert.AddBody("AlertTableCell");
  NodeAt<CanvasText>(row, "Title").text = title;
  NodeAt<CanvasText>(row, "Detail").text = Trim(detail);
}

void AddTextArea(Alert& alert, const std::string& text) {
  CanvasText& label = NodeAt<CanvasText>(alert.AddBody("TextArea"), "Text");
  // Turned off so that tags inside the text appear as written.
  label.isRich = false;
  label.text = text;
}

// The tap leaves the alert open. An action that should close it has to be wrapped, as AddLawButton
// does.
void AddLink(Alert& alert, const std::string& label, Action tapped) {
  SceneObject& link = alert.AddBody("LinkText");
  NodeAt<CanvasText>(link, "Label").text = label;
  link.GetComponent<Button>()->onClick = std::move(tapped);
}

void AddLawButton(Alert& alert, Action action) {
  AddLink(alert, "特定商取引法に基づく表示", AfterDismissing(alert, std::move(action)));
}

// Both fields close the alert when tapped, so the choice itself is made elsewhere and the alert
// has to be created again to show it.
void AddBirthday(Alert& alert, int year, int month, Action yearAction, Action monthAction) {
  const SceneObject& body = alert.AddBody("TembrilSetBirthday");
  SetUpPulldown(*body.Find("Year"), year, AfterDismissing(alert, std::move(yearAction)));
  SetUpPulldown(*body.Find("Month"), month, AfterDismissing(alert, std::move(monthAction)));
}

}  // namespace game::AlertBodies
