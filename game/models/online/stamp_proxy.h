// The stamps of one battle: the player's own, page by page, and all that either side may send.
#pragma once

#include <string>
#include <vector>

#include "game/battle/setup/boss_serif.h"
#include "game/models/profile/stamps.h"

namespace game {

struct StampJsonVO {
  std::string Id;
  StampSetIndex SetIndex;
  BattleUIAction Action = BattleUIAction::NONE;  // how the sender's leader reacts
};

class StampProxy {
 public:
  std::vector<StampJsonVO> OwnerStampList;
  std::vector<StampJsonVO> AvailableStampList;  // no id twice

  // {"owner": the host's sets, "opponent": the guest's}, and whether this player is the host.
  void InjectStampTo(const JsonNode& node, bool owner);

  const StampJsonVO* GetStamp(std::string_view id) const;  // in any letter case; null: there is none
  int PageNum() const { return pageNum_; }

 private:
  int pageNum_ = 0;
};

}  // namespace game
