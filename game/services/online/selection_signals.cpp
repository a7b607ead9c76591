/*
 * Carries the choices that a player makes in his turn to the other client, and records those that
 * arrive from there. One table gives the shape of each command's content for both directions, so
 * that ToContent and FromContent agree. Send passes a signal to the play server; the receivers
 * check that the opponent can be choosing, read the signal and hand it to RecordSelection. Against
 * an NPC, or without a play server, nothing is sent or listened for.
 */
#include "game/services/online/selection_signals.h"

#include <algorithm>

#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_deck.h"

namespace game {
namespace {

struct SignalForm {
  CommandType command;
  const char* object;  // of the content
  const char* member;  // of that, beside "time"
  enum { TEXT, BOOLEAN, INTEGER } kind;
};
// A command added here is listened for at once and needs its own case in RecordSelection, whose
// default takes the value for a horoscope. Two commands may share an object name, as with cssInfo,
// because the form is found by the command.
constexpr SignalForm SIGNAL_FORMS[] = {{CommandType::SELECT_PIECE, "psInfo", "uqid", SignalForm::TEXT},
                                       {CommandType::SELECT_TWINCHILD, "tcsInfo", "twinChildId", SignalForm::TEXT},
                                       {CommandType::SELECT_CONSUMESOUL, "cssInfo", "consume3", SignalForm::BOOLEAN},
                                       {CommandType::SELECT_REDRAWTARGET, "cssInfo", "slot", SignalForm::INTEGER},
                                       {CommandType::SELECT_ELEMENT, "message", "element", SignalForm::INTEGER},
                                       {CommandType::SELECT_HOROSTATUS, "message", "horoscope", SignalForm::INTEGER}};

const SignalForm& SignalFormOf(CommandType command) {
  const auto found = std::ranges::find(SIGNAL_FORMS, command, &SignalForm::command);
  if (found == std::end(SIGNAL_FORMS)) throw std::logic_error(std::string(EnumName(command)) + " is no selection.");
  return *found;
}

// What he cannot have chosen is passed over.
void RecordSelection(const SelectionSignal& signal, GameMaster& game, BattleRecords& records) {
  const auto element = static_cast<ElementalZoneType>(signal.Value);
  const auto status = static_cast<HoroscopeStatus>(signal.Value);
  switch (signal.Command) {
    case CommandType::SELECT_PIECE:
      if (game.OpponentsDeck->BackStage.GetCardByUqId(signal.Id))
        records.SetSelectCardSituation(signal.Id, signal.Time);
      break;
    case CommandType::SELECT_TWINCHILD:
      records.SetSelectTwinChildSituation(signal.Id, signal.Time);
      break;
    case CommandType::SELECT_CONSUMESOUL:
      records.SetSelectConsumeSoulSituation(signal.Value != 0, signal.Time);
      break;
    case CommandType::SELECT_REDRAWTARGET:
      records.SetSelectRedrawTargetSituation(signal.Value, signal.Time);
      break;
    case CommandType::SELECT_ELEMENT:
      // Other values, such as 0 or 3, are dropped before they reach the records.
      if (signal.Value == 1 || signal.Value == 2 || signal.Value == 4) {
        records.SetElementSelectSituation(element, signal.Time);
      }
      break;
    default:
      if (status != HoroscopeStatus::DIURNAL && status != HoroscopeStatus::NOCTURNAL) break;
      records.SetSelectHoroscopeStatusSituation(status, signal.Time);
      // Unlike the other selections, this one also changes the running game, on the opponent's
      // side.
      game.Model().Registries.HoroscopeService.SetHoroscopeStatus(game.OpponentsRegion(), status);
  }
}

}  // namespace

JsonNode SelectionSignal::ToContent() const {
  const SignalForm& form = SignalFormOf(Command);
  // TEXT takes the signal's Id, the other kinds its Value. A flag travels as the text "True" or
  // "False", not as a JSON boolean.
  const JsonNode value = form.kind == SignalForm::TEXT      ? JsonNode(Id)
                         : form.kind == SignalForm::INTEGER ? JsonNode(Value)
                                                            : JsonNode(Value ? "True" : "False");
  // For SELECT_REDRAWTARGET with Value 2 and Time 7 this gives {"cssInfo": {"slot": 2, "time":
  // 7}}.
  return JsonNode::Object({{form.object, JsonNode::Object({{form.member, value}, {"time", Time}})}});
}

SelectionSignal SelectionSignal::FromContent(CommandType command, const JsonNode& content) {
  const SignalForm& form = SignalFormOf(command);
  const JsonNode& value = content[form.object][form.member];
  return {command, form.kind == SignalForm::TEXT ? std::string(value.Value()) : "",
          form.kind == SignalForm::BOOLEAN ? WireBoolean(value) : WireInteger(value),
          WireInteger(content[form.object]["time"])};
}

void SelectionSignal::Send(const PvP& session) const {
  if (!session.IsOpponentNPC() && session.PlayServer) session.PlayServer->Game(Command, ToContent());
}

std::vector<Subscription> StartSelectionReceivers(PvP& session) {
  std::vector<Subscription> receivers;
  if (session.IsOpponentNPC() || !session.PlayServer) return receivers;
  for (const SignalForm& form : SIGNAL_FORMS) {
    // The session is captured by reference and must outlive the subscriptions; `form` points into
    // the static table and stays valid.
    receivers.push_back(session.PlayServer->Listen(form.command, [&session, &form](const JsonNode& content) {
      // He chooses between our acknowledgement that his turn has begun and his placement, and at no other time.
      GameMaster& game = session.Scene().Game();
      const bool isChoosing = session.OpponentState() == PvPOpponentState::ONLINE && !game.IsPlayersTurn() &&
                              session.PlayServer->GameStatus() == GameStatus::PUT_PIECE;
      // FromContent reads the object without testing for it, so its presence is checked here, as
      // is that of the records.
      if (!isChoosing || !content.Has(form.object) || !game.services().Records) return;
      RecordSelection(SelectionSignal::FromContent(form.command, content), game, *game.services().Records);
    }));
  }
  return receivers;
}

}  // namespace game
