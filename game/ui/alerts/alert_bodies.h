// What ready-made alerts show below their message.
#pragma once

#include <functional>
#include <string>

#include "game/services/assets/asset_name.h"
#include "game/ui/alerts/alert.h"

namespace game::AlertBodies {

using Action = std::function<void()>;

// An amount beside the icon of its currency, which comes when it is loaded.
enum class Amount { TOTAL, EACH };  // the latter while he chooses how many
void AddCoin(Alert& alert, const AssetName& icon, long long amount, const Color& color, Amount kind = Amount::TOTAL);
void AddProceeds(Alert& alert, long long gold, long long reverseCoin, Amount kind = Amount::TOTAL);
void AddRuleRow(Alert& alert, const std::string& title, const std::string& detail);  // none without a detail
void AddPicture(Alert& alert, const AssetName& picture);              // an indicator stands there until it is loaded
void ShowPicture(const SceneObject& body, const AssetName& picture);  // on its node "Picture", once it is loaded
void AddTextArea(Alert& alert, const std::string& text);
void AddLink(Alert& alert, const std::string& label, Action tapped);

// A tap on these dismisses the alert before the action runs.
void AddLawButton(Alert& alert, Action action);
void AddBirthday(Alert& alert, int year, int month, Action yearAction, Action monthAction);  // below 1: not chosen

}  // namespace game::AlertBodies
