// The middle of a placement: two pieces with cards lie on the board (the player's dragon, the opponent's god), and the
// player is placing a third one.
#pragma once

#include <string>

#include "game/battle/board/battle_model.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/definitions/skills/skill_builder.h"
#include "tests/support/battle_fixture.h"

namespace game {

struct Placement {
  Placement()
      : battle({"c04", "c03", "c01", "c09"}, {"c05", "c07", "c06", "c08"}),
        lines(Play()),
        mVisitor(battle.Game.VisitorSetup(Region::BLACK, battle.Player().BackStage.AllEntries().front(), &lines,
                                          TraverseContext::NORMAL | TraverseContext::PUTTING, false)),
        routing(mVisitor, battle.Game.TStateMachine(), Step::S3A, Step::END) {}

  // A skill of that side with these texts; it stands on no cell.
  static SkillPtr SkillOf(Region region, std::string condition, std::string method, std::string_view param,
                          std::string id = "DMG_S1") {
    const JsonNode sections = JsonNode::Parse(param);
    GeneratedSkill texts;
    texts.UqId = "skill";
    texts.Id = std::move(id);
    texts.LifeTime_Begin = "3D";
    texts.Condition = std::move(condition);
    texts.Method = std::move(method);
    texts.IsPrimary = true;
    texts.Param = sections["param"];
    texts.Var = sections["var"];
    texts.Const = sections["const"];
    const std::shared_ptr<ISkillDef> definition = CreateGeneratedSkill(std::move(texts));
    definition->SetRegion(region);
    return SkillFactory::Create(definition);
  }

  TestBattle battle;
  FlipLineList lines;
  ModelVisitor mVisitor;
  RoutingVisitor routing;

 private:
  FlipLineList Play() {
    battle.Put("c04");
    battle.Put("c05");
    battle.Draw();
    GameBoardModel& board = battle.Board();
    board.FilledCells_AtTurnStart = board.CopyFilledCells();
    return board.PutPiece(Region::BLACK, battle.Player().BackStage.AllEntries().front(),
                          board.PuttableCells(Region::BLACK).front());
  }
};

}  // namespace game
