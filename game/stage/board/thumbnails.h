// The picture on a disc: a patch of an atlas for the cards of the decks, a material of its own for all others.
#pragma once

#include <memory>
#include <string>

#include "engine/draw/renderers.h"
#include "game/stage/board/piece_atlas.h"

namespace game {

enum class SubstanceMode : int;

// On a copy of "CharaThumb" below its piece.
class IGamePieceThumbnail : public Component {
 public:
  virtual bool IsHidden() const = 0;
  virtual void Reset() = 0;  // it stays for the piece's next card
  virtual void Sync(bool isInit) = 0;
  virtual void Hide() = 0;
  virtual void Unhide() = 0;
  virtual Routine2Ptr Back(SubstanceMode mode) = 0;  // the figure lies down onto its disc again
  virtual void SetTexture(std::shared_ptr<Texture> texture, Tribe tribe) = 0;
  virtual void SetIce() = 0;
  virtual void RemoveIce() = 0;
  void Destroy();

 protected:
  void PlaceOnDisc();
};

// Its patch follows it, and is out of sight while the piece is switched off.
class GamePieceThumbnail : public IGamePieceThumbnail {
 public:
  // Leaves it hidden; it keeps its first card until it is reset. A card without a cell is reported.
  void Initialize(const std::string& charaUqId);

  bool IsHidden() const override { return isHidden_; }
  void Reset() override;
  void Sync(bool isInit) override;
  void Hide() override;
  void Unhide() override;
  Routine2Ptr Back(SubstanceMode mode) override;
  void SetTexture(std::shared_ptr<Texture> texture, Tribe tribe) override;
  void SetIce() override;
  void RemoveIce() override;

 private:
  void OnLateUpdate() override { Sync(false); }
  void OnDisable() override { Sync(false); }
  void StopBack();

  std::string charaUniqueId_;  // empty: not initialized
  PieceAtlasAddress address_;
  PieceAtlas::Patch guide_;
  bool isHidden_ = false, isSeen_ = false;
  Routine2Ptr animTask_;
};

class SummonThumbnail : public IGamePieceThumbnail {
 public:
  void Initialize(std::shared_ptr<Material> material);  // fades in

  bool IsHidden() const override { return false; }
  void Reset() override;
  void Sync(bool) override {}
  void Hide() override { Shown().SetEnabled(false); }
  void Unhide() override { Shown().SetEnabled(true); }
  Routine2Ptr Back(SubstanceMode mode) override;
  void SetTexture(std::shared_ptr<Texture> texture, Tribe tribe) override;
  void SetIce() override;
  void RemoveIce() override;

 private:
  MeshRenderer& Shown() const { return *Object().GetComponent<MeshRenderer>(); }
  void Redraw();

  std::shared_ptr<Texture> picture_, question_;  // the second covers the first
  float opacity_ = 0;
  bool isIced_ = false;
  int resets_ = 0;  // tells what was begun for an earlier card
};

}  // namespace game
