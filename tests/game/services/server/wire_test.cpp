// The texts of errors, the keys of requests, and the ciphers.
#include <gtest/gtest.h>

#include "engine/base/crypt.h"
#include "engine/net/loopback.h"
#include "engine/run/frame_loop.h"
#include "game/services/sdk/tembril_error.h"
#include "game/services/server/ciphers.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

// A message is built from a text, the contact line and a code, and some statuses leave parts out.
// An unknown status gets 3005 and shows its name only if the answer has a user_id. The old numeric
// status "44" has a text of its own. For maintenance the server's message is shown if it is a
// string; an object there gives an empty message.
TEST(APIError, ComposesWhatThePlayerReads) {
  const std::string general(ErrorMessageGenerator::API_SYSTEM_ERROR_MESSAGE), code = "\n\nお問い合わせコード : ";
  const std::string contact = "\n\n" + std::string(ErrorMessageGenerator::CONTACT_MESSAGE);
  const std::pair<const char*, std::string> cases[] = {
      {R"({"status":"0"})", ""},
      {"{}", general + contact + code + "3001"},
      {R"({"status":"errors.new"})", general + contact + code + "3005"},
      {R"({"status":"errors.new","user_id":"x"})", general + contact + code + "3005\n[errors.new]"},
      {R"({"status":"errors.generatesession.invaliduser","user_id":12345})",
       "このアカウント「12345」は無効です。心当たりがない場合は、お問い合わせください。" + contact + code + "2014"},
      {R"({"status":"errors.battle.deletedgame"})", code + "2247"},
      {R"({"status":"44"})", "体力が足りません。" + code + "2034"},
      {R"({"status":"errors.adddevice.reachlimitadddevice"})",
       "データ引継ぎに失敗しました。\n\n今月はもう機種変更できません。"},
      {R"({"status":"errors.royalbattlechallenge.invalidparam"})", general},
      {R"({"status":"errors.maintenance","message":"15時まで"})", "15時まで"},
      {R"({"status":"errors.maintenance","message":{"text":"x"}})", ""},
  };
  for (const auto& [answer, message] : cases) EXPECT_EQ(APIError::Parse(JsonNode::Parse(answer)).Message, message);

  EXPECT_EQ(APIError(TembrilError(0, R"({"error_code":"PURCHASING_CANCELLED"})")).Message,
            "購入がキャンセルされました。");
  // With no body to read, the code is made of "s" and the status number.
  EXPECT_EQ(APIError(TembrilError(503, "")).Message,
            std::string(ErrorMessageGenerator::TEMBRIL_ERROR_MESSAGE) + contact + code + "s503");
  EXPECT_EQ(APIError(WebExceptionStatus::TrustFailure).Message, "通信エラーが発生しました。\n\n[TrustFailure]");
}

TEST(Endpoints, WriteTheirKeysInOrder) {
  using namespace Endpoints;
  FrameLoop loop;
  const DeckRecommendLog advice{.RequestId = "r", .RequestCardIds = {"a"}};
  CustomBattleForm form;
  form.Kind = DeckKind::CUP;
  form.BattleFromTime = 5;
  form.DeckTypes = {DeckType::CONTROL};
  // Optional values differ from empty ones: a missing push token leaves its key out, an empty one
  // keeps it. The deck puts its leader "b" first though it was given second, and fills up with
  // nulls. In the stamp case "a" and "b" claim the same place and the later one wins, the place
  // before it becomes an empty string, and "c" is dropped because its set index 4 lies beyond the
  // single set. A gacha request carries either a vc_count or a ticket id.
  const std::pair<APIRequest, const char*> cases[] = {
      {PushTokenAPI(std::nullopt, true), R"(/app/pushtoken {"operating_push":"true"})"},
      {PushTokenAPI("", false), R"(/app/pushtoken {"push_token":"","operating_push":"false"})"},
      {ChangeNameAPI("a\nb"), R"(/member/changename {"user_name":"ab"})"},
      {FirstPlayLogAPIWithTribeTestEnd(0, 2, 4),
       R"(/member/firstplaylog {"log_id":"8","question_no":"4","question_select":"2"})"},
      {MessageLinkLogAPI("OPERATOR_ALL", "1"), R"(/member/messagelinklog {"type":"operator_all","message_id":"1"})"},
      {MessageLinkLogAPI("OTHERS", "1"), " {}"},
      {RemoveDeckAPI(2, DeckKind::ROYAL_BATTLE, 1),
       R"(/deck/removedeck {"group_no":"1","deck_no":"2","deck_kind":"royal_battle"})"},
      {SetDeckAPI({.No = 1, .Cards = {{"a"}, {"b", "rental"}}, .LeaderUqId = "b", .ColosseumId = "c"}, &advice),
       R"(/deck/setdeck {"deck_card":[{"card_uqid":"b","ownership":"rental"},{"card_uqid":"a","ownership":"own"},)"
       R"(null,null,null,null,null,null,null,null,null,null,null,null,null,null],"deck_no":"1","deck_kind":"normal",)"
       R"("recommendation":{"deck_kind":"normal","request_id":"r","request_deck_cost":"0","request_card_id":["a"],)"
       R"("response_card_id":[],"response_total_hp":"0","response_total_attack":"0"}})"},
      {GachaVCAPI({"g", {"m"}}, 10, 0, 0, "t"), R"(/gacha/vc {"gacha_id":"g","times":"10","vc_count":"0"})"},
      {GachaVCAPI({"g", {"m", "n"}}, 1, 1, 1, "t"), R"(/gacha/vc {"gacha_id":"n","times":"1","gacha_ticket_id":"t"})"},
      {PurchaseLimitAPI(PurchaseAgeZone::NOT_REGISTERED), "/purchase/limit {}"},
      {PurchaseSetConsumedYenAPI(9), R"(/purchase//setconsumedyen {"monthly_amount":"9"})"},
      {CardTradeShopTradeCardAPI(3, {}),
       R"(/cardtradeshop/tradecard {"goods_id":"3","material_card_uqid":[],"material_card_bank":[]})"},
      {PvPBattleQuickSearchAPI(std::nullopt, {DeckKind::TRIAL_DECK, 1, "t"}, 1.5),
       R"(/pvpbattle/quicksearch {"trial_deck_id":"t","asset_last_modified":"1.5"})"},
      {RoyalBattleGameAPI("g", RoyalBattleAbendStatus::DISCONNECTED, "t"),
       R"(/pvpgame/progress {"game_no":"g","battle_abend_status":"disconnected"})"},
      {StampSaveAPI(1, 2, {{"a", 0, 1}, {"b", 0, 1}, {"c", 4, 0}}),
       R"(/stamp/save {"stamp_set":[{"set_no":"1","stamp_id":["","b"]}]})"},
      {CpRankingAPI(CpRankingType::CP_GW, "t"), R"(/cp_gw/ranking {"type":"t"})"},
      {CustomBattleCreateAPI(form),
       R"(/custombattle/create {"custom_battle_name":"","bet_battle_coin":"0","battle_duration_min":"0",)"
       R"("battle_from_time":"5","need_deck_type_beatdown":"false","need_deck_type_combination":"false",)"
       R"("need_deck_type_control":"true","need_deck_type_deck":"false","board_id_list":[],"ban_card_id":[],)"
       R"("deck_kind":"cup","concept_id":"","hash_tag":"","allow_join_after_start":"false",)"
       R"("exists_ranking_diff_point":"false","invite_user_id":[],"required_card_id":[]})"},
  };
  for (const auto& [request, expected] : cases) {
    JsonNode data = request.Data();
    // The id contains the time and differs from request to request, so no fixed text could match
    // it.
    data.Remove("transaction_id");
    // Path and data are compared as one string, which also pins the order of the keys. Numbers and
    // booleans stand in quotes even in typed writing, so the data holds them as text.
    EXPECT_EQ(request.Path() + " " + data.Write(JsonScalars::Typed), expected);
  }
}

TEST(Ciphers, SpeakTheFormsOfTheirPeers) {
  // The key is given in hex with each byte XORed with the mask. With mask 1, "1" (0x31) becomes
  // "0" (0x30) and "`" (0x60) becomes "a" (0x61), which yields the key below.
  const PayloadCipher cipher(ToHex("1032547698`cbedg"), 1);
  EXPECT_EQ(cipher.Key(), "0123456789abcdef");
  EXPECT_EQ(cipher.Decipher(cipher.Encipher("逆転")), "逆転");
  // EncryptStringToBytes returns hex text despite its name, hence FromHex before decrypting.
  EXPECT_EQ(Decrypt(FromHex(AES::EncryptStringToBytes(cipher.Key(), "x")), cipher.Key()), "x");
  // Empty text is refused with an exception, so callers must have something to encrypt.
  EXPECT_THROW(AES::EncryptStringToBytes(cipher.Key(), ""), std::invalid_argument);
  // This is the well-known RC4 test vector for "Key" and "Plaintext"; encode returns it as Base64.
  EXPECT_EQ(NetCrypt("Key").encode("Plaintext"), ToBase64(FromHex("bbf316e8d940af0ad3")));
}

TEST(Addresses, OnlyThisComputerIsSpokenToInTheClear) {
  for (const char* url : {"http://127.0.0.1:8080/api", "http://localhost", "http://[::1]:1/"})
    EXPECT_EQ(Secured(url), url);
  for (const char* url : {"http://127.0.0.1.example.com/", "http://127.0.0.1:80@example.com/",
                          "http://example.com/localhost", "HTTP://example.com/"}) {
    EXPECT_TRUE(Secured(url).starts_with("https://")) << url;
  }
}

}  // namespace
}  // namespace game
