// One action of a battle with an empty board and small decks, in which registries and services can be asked directly.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/setup/battle_constant.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_builder.h"

namespace game {

constexpr Region Black = Region::BLACK, White = Region::WHITE;

// Describes a skill by what differs from a plain primary damage skill of BLACK. Designated
// initializers have to follow the order of the members. Each Define or Create builds a new
// definition, so two calls with the same values give separate objects that agree in their uqid.
struct SkillOf {
  std::string UqId = "X";
  std::string Id = "DMG_S1";
  std::string Param = "{}";  // {"param":..,"var":..,"const":..}
  // The type is written with its namespace because the member of the same name hides it inside
  // this struct.
  game::Region Region = game::Region::BLACK;
  bool IsPrimary = true;
  bool Keep = false;
  bool IsAura = false;
  std::string Method = "NullCalcMethod";
  std::string Exec = "5F";
  std::string End = "END";

  std::shared_ptr<ISkillDef> Define() const {
    // Param holds all three sections in one text; they are handed over one by one below.
    const JsonNode param = JsonNode::Parse(Param);
    const std::shared_ptr<ISkillDef> definition = CreateGeneratedSkill({.UqId = UqId,
                                                                        .Id = Id,
                                                                        .Name = "skill of " + UqId,
                                                                        .Description = "",
                                                                        .Keep = Keep,
                                                                        .LifeTime_Begin = "3D",
                                                                        .LifeTime_End = End,
                                                                        .Exec = Exec,
                                                                        .Method = Method,
                                                                        .Condition_Start = "DefaultCondition",
                                                                        .Condition = "DefaultCondition",
                                                                        .IsPrimary = IsPrimary,
                                                                        .IsAura = IsAura,
                                                                        .Param = param["param"],
                                                                        .Var = param["var"],
                                                                        .Const = param["const"],
                                                                        .ParentSkillId = ""});
    // The region is not among the values of the generated skill, so it is set on the finished
    // definition.
    definition->SetRegion(Region);
    return definition;
  }
  SkillPtr Create() const { return SkillFactory::Create(Define()); }
};

// The skill becomes the primary one, and the secondary one stays the null definition. Without a
// skill given, the card has neither.
inline BattleCardPtr MakeCard(std::string_view uqId, std::shared_ptr<ISkillDef> skill = NullSkillDef::Instance(),
                              Tribe tribe = Tribe::GOD) {
  auto card = std::make_shared<BattleCard>();
  card->UqId = uqId;
  // Card ids are derived from uqids, so a test that needs an id, for a metamorphosis or for
  // putting a card, can write "card_" and the uqid.
  card->Id = "card_" + std::string(uqId);
  card->Tribe = tribe;
  card->HP = 100;
  card->Override_Skill(std::move(skill), NullSkillDef::Instance());
  return card;
}

// Owns all that an action works on. The model, the board in it and the decks last from one action
// to the next, while the two visitors are made anew, so what a visitor has collected is gone after
// Next.
struct Action {
  // BLACK acts.
  explicit Action(TraverseContext context = TraverseContext::PUTTING, int turnCount = 1, BattleCardList self = {},
                  BattleCardList opponent = {})
      : Self(1, "", std::move(self)), Opponent(2, "", std::move(opponent)) {
    // The sides are set before Next hands the decks to the first visitor.
    Self.Region = Region::BLACK;
    Opponent.Region = Region::WHITE;
    Next(context, turnCount);
  }

  // The next action of the same battle.
  void Next(TraverseContext context, int turnCount, Region side = Region::BLACK) {
    // Routing was built on the old visitor, so it has to go before that visitor is replaced.
    Routing.reset();
    const bool isBlack = side == Region::BLACK;
    // The decks are given as seen by the acting side: when WHITE acts, Opponent becomes Deck_self.
    // PlayersRegion stays BLACK whoever acts.
    Visitor = std::make_unique<ModelVisitor>(ModelVisitor::Setup{.Context = context,
                                                                 .TurnRegion = side,
                                                                 .PlayersRegion = Region::BLACK,
                                                                 .TurnCount = turnCount,
                                                                 .Card = nullptr,
                                                                 .Deck_self = isBlack ? Self : Opponent,
                                                                 .Deck_opponent = isBlack ? Opponent : Self,
                                                                 .Model = Model,
                                                                 .Battle = Battle,
                                                                 .Constant = Constant});
    Routing = std::make_unique<RoutingVisitor>(*Visitor, Model.TStateMachine);
  }

  RegistryFacade& Registries() { return Model.Registries; }
  TurnStateMachine& Machine() { return Model.TStateMachine; }

  // Both sides have a capacity of 16 here, whichever is asked for.
  struct Capacity : IBattleConstant {
    int DECK_CAPACITY(bool) const override { return 16; }
  };

  Capacity Constant;
  game::Battle Battle;
  BattleDeck Self;
  BattleDeck Opponent;
  BattleModel Model;
  // The visitors are declared behind the model, decks and constant they are built from. Members
  // are destroyed in reverse order, so Routing goes first, then Visitor, and only then the rest.
  std::unique_ptr<ModelVisitor> Visitor;
  std::unique_ptr<RoutingVisitor> Routing;
};

// Keeps order and repetitions, so a comparison also notices a skill that is listed twice or in the
// wrong place.
inline std::vector<std::string> UqIdsOf(const SkillList& skills) {
  std::vector<std::string> uqIds;
  for (const SkillPtr& skill : skills) uqIds.push_back(skill->UqId());
  return uqIds;
}

}  // namespace game
