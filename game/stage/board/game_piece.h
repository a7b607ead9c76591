// A disc of the board: its side, the character on it with picture and skill icon, and its marks. Pooled.
#pragma once

#include <memory>
#include <string>

#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"
#include "game/definitions/battles/sides.h"

namespace engine {
class Material;
class ParticleSystem;
class Texture;
}  // namespace engine

namespace game {

class BoardComboIconView;
class IGamePieceThumbnail;
enum class SkillAdjustType : int;
enum class SubstanceMode : int;

class GamePiece : public Component {
 public:
  static constexpr float PositionY = 1.2f;  // above its cell

  game::Tribe Tribe = game::Tribe::UNKNOWN;
  std::string AssetId, CardUqId, VoiceId;
  std::string GeneratedDetailId;  // the card id of a summoned card
  bool HasRichVoice = false;

  SceneObject& Body() const { return *Object().Find("Body"); }    // black side up while it is not turned
  SceneObject& Clock() const { return *Object().Find("Clock"); }  // where a count hangs
  SceneObject& Icon() const { return *Object().Find("Icon"); }    // where the skill icon hangs
  ParticleSystem& Piece_flare() const;
  IGamePieceThumbnail* Thumb() const { return thumb_.Get(); }  // null before its first character
  BoardComboIconView* ComboIcon() const { return comboIcon_.Get(); }

  void Reset();
  void ReturnToPool();

  // --- the side
  game::Region Region() const { return region_; }
  void SetRegion(game::Region region);  // and switches it on; UNKNOWN is ignored
  void SetBlackOrWhiteByRegion();
  // Loses its character at once, and turns over by itself. `direction`: x columns, z minus rows.
  void Flip(game::Region region, const Vector3& direction);

  // --- the character
  struct Character {
    std::string assetId, cardUqId;
    game::Tribe tribe = game::Tribe::UNKNOWN;
    std::string skillID = {};  // of the icon: the combo skill's, or "AVOID"
    int skillLv = 0;
    bool hasRichVoice = false;
    std::string voiceId = {};
    bool isSecret = false, isFrozen = false;
  };
  Routine2Ptr RegisterChara(Character character);  // a card of a deck
  Routine2Ptr RegisterChara(Character character, std::shared_ptr<Material> material, std::string cardId);  // another
  bool HasChara() const { return hasChara_; }
  void RemoveChara();  // the ids and the voice stay
  void RemoveCharaForMetamorphosis() { RemoveChara(); }
  void RemoveCharaForBounce();
  void RemoveCard() { CardUqId.clear(); }
  void RemoveVoice() { HasRichVoice = false; }

  // --- its picture
  void SyncAtlasToThumb();
  Routine2Ptr GoneCharaThumb();
  Routine2Ptr BackCharaThumb(SubstanceMode mode);
  void DisposeCharaThumb();
  bool IsSecret() const { return isSecret_; }
  bool IsTrap() const { return isTrapPiece_; }
  void SetIsSecret(bool isSecret);  // a question mark in its place
  void SetTrapStatus(bool isTrap, bool comboIconVisiblity);
  void SetIce();
  void RemoveIce();

  // --- its skill icon
  Routine2Ptr BuildSkillIcon(std::string skillID, int lv, SkillAdjustType badgeType, bool isFrozen);
  void ActivateSkillIcon();  // unless the piece is secret or a trap
  void DeActivateSkillIcon();
  void ShowSkillIcon();
  void StartBlinkSkillIcon();
  void StopBlinkSkillIcon();
  void DestroySkillIcon();
  void ForceRedrawCombboIcon() {}  // an icon is drawn anew in every frame

  // --- the mark of a piece whose skill is prevented
  Routine2Ptr Prevent();
  Routine2Ptr EternalPrevent();  // seals the icon
  void ShowAvoidMark();
  void HideAvoidMark();

  // --- effects
  Routine2Ptr ShowFrare();  // it stays until it is hidden
  Routine2Ptr HideFrare();
  void HideFrareImmidiate();
  void ShowSoulEffect(game::Region turnRegion, bool isPlayersTurn, int flipPower);
  void Win();
  void Lose();

  // --- a long press opens the character's details
  static bool IsInteraction();
  static void SetIsInteraction(bool isInteraction);
  void OnLongPress();

 private:
  void OnCreate() override;
  template <class Kind>
  Kind& RequireThumb();
  void Adopt(const Character& character);
  Routine2Ptr LoadPicture(const Character& character);
  Routine2Ptr ShowAvoidEffect();
  void StopFlareTask();

  game::Region region_ = game::Region::UNKNOWN;
  Handle<IGamePieceThumbnail> thumb_;
  Handle<BoardComboIconView> comboIcon_;
  std::shared_ptr<Texture> thumbTx_;  // what comes back when it is no secret any more
  ObjectRef avoidMark_;
  Routine2Ptr flarePlay_;
  std::shared_ptr<void> pressed_;
  int iconEnds_ = 0;  // an icon that was ordered before the last of them comes too late
  bool hasChara_ = false, isSecret_ = false, isTrapPiece_ = false, isPrevent_ = false;
};

}  // namespace game
