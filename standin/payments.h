// What a player has paid with real money, in his document "payments".
#pragma once

#include "engine/base/number_text.h"
#include "standin/call.h"

namespace standin {

NAMED_ENUM(ChargeState, OWED, CHARGED, CREDITED);  // the first is to be paid at a shop

class Payments {
 public:
  explicit Payments(Call& call);

  static std::string KeyOf(int productId) { return "desktop-" + NumberText(productId); }
  JsonNode Product(int productId) const;  // of world/products.json; missing for an unknown one

  // --- The platform's side
  int Charge(int productId, ChargeState state);  // gives the transaction's id
  void PayOwed();
  std::vector<JsonNode> Unheard() const;  // charges of which no device has heard, and that are still to be credited
  void NoteHeard(const JsonNode& transactions);
  void ForgetDevice();  // what it has heard of and not yet told the game server, another one has to find
  bool IsOwed(int productId) const;
  bool WasBought(int productId) const;
  int TimesBought(int productId, double from = 0, double to = 1e15) const;  // in that time
  std::int64_t StarPiecesToCome() const;                                    // charged, not credited

  // --- The game server's side
  // A charge of that product that was not credited is so now; the device asks for one of which it has heard, and is
  // told of the others later. Raises a Refusal when there is none.
  JsonNode Credit(int productId);
  int YenThisMonth() const;
  void SetYenThisMonth(int yen);

  // --- Rewards from outside
  JsonNode Rewards() const;
  void AddReward(const JsonNode& reward);
  void ClearRewards();

 private:
  int CountOf(int productId, const std::function<bool(const JsonNode& charge)>& test) const;

  Call& call_;
  JsonNode books_, charges_;
};

}  // namespace standin
