/*
 * Fills the status and notice structs from a server's JSON, deriving flags and title from the
 * status word.
 */
#include "game/definitions/app/feature_status.h"

#include "game/definitions/app/app_model.h"

namespace game {

// The flags and Title read Status, so it must stay declared first. An unlisted status leaves all
// three flags false, and an empty messageKey skips the lookup.
StatusModel::StatusModel(std::string_view statusKey, std::string_view messageKey, const JsonNode& node,
                         std::string_view maintenanceTitle)
    : Status(AppModel::ParseJSONValue(node, statusKey, "ok")),
      IsOK(Status == "ok"),
      IsMaintenance(Status == "maintenance"),
      IsBan(Status == "ban"),
      Title(IsMaintenance ? maintenanceTitle
            : IsBan       ? "＜一部機能制限中＞"
                          : ""),
      Message(messageKey.empty() ? "" : node[messageKey].Value()) {}

MaintenanceStatus::MaintenanceStatus(const JsonNode& node)
    : Title(node["title"].Value()), Message(node["message"].Value()) {}

}  // namespace game
