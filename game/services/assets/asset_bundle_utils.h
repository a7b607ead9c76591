// What each kind of content is called and how it is loaded.
//
// Of a load marked KEPT the use of the bundle stays with the caller, who ends it with the function that unloads that
// kind. Others end theirs when the asset is taken. Materials are given back one by one.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/scene_template.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/material_manager.h"

namespace game {

class SkillAssetMap;

class AssetBundleUtils {
 public:
  using Load = std::shared_ptr<AssetBundleLoadAssetOperation>;
  using Search = std::shared_ptr<AssetBundleSearchAssetOperation>;
  using SearchAll = std::shared_ptr<AssetBundleSearchAssetsOperation>;
  using MaterialLoad = std::shared_ptr<LoadMaterialOperation>;
  using Name = const std::string&;
  using Names = const std::vector<std::string>&;

  // --- What there is

  // Whether the name begins with these directories; the character after each is not looked at. A name that ends in a
  // variant must end in the required one.
  static bool IsMatchingName(std::string_view name, std::optional<std::string_view> variantRequirement,
                             Names directoryRequirements);
  // The bundles of the content servers that match one of the lists; without their directories if asked.
  static std::vector<std::string> GetFilteredAssetBundleNames(
      bool removeDirectory, std::optional<std::string_view> variantRequirement,
      const std::vector<std::vector<std::string>>& directoryRequirementsList);
  static std::vector<std::string> GetEventBannerNames() { return NamesBelow({"eventbanner"}); }
  static std::vector<std::string> GetPackBannerNames() { return NamesBelow({"packbanner"}); }
  static std::vector<std::string> GetStampIds() { return NamesBelow({"stamp"}); }
  static std::vector<std::string> GetCharaIds() { return NamesBelow({"chara", "piece"}); }
  static std::vector<std::string> GetAudioBankAssetNames();  // the shipped ones first
  static bool StampVersionExists(Name stampId);              // a content server has it
  static bool IsCharaCached(Name charaId, Name typeName);

  static uint32_t CRC32(const std::string& path, std::span<char> buffer);  // of a file, read piece by piece

  // --- Characters, by the type of picture: "piece", "main" ...

  static Load LoadChara(Name id, Name type, bool autoUnload) { return Picture(Chara(id, type), id, autoUnload); }
  static SearchAll PreloadCharas(Name typeName, bool autoUnload, Names charaIds);
  static void UnloadCharas(Name typeName, bool forced, bool unloadAllLoadedObjects, Names charaIds);
  static MaterialLoad LoadCharaMaterial(Name id, Name type) { return Shared(Chara(id, type), id); }
  static void UnloadCharaMaterial(Name id, Name type, bool forced) { EndShared(Chara(id, type), id, forced); }
  static void UnloadAllCharaMaterials();  // and the drawn names of skills
  static Search SearchCharaActorButton(Name id) { return Find(Chara(id, "main"), id + "_actorBtn"); }
  static Load LoadCharaActorButton(Name id) { return Picture(Chara(id, "main"), id + "_actorBtn"); }
  static Steps LoadCardTypeInfoList();  // the table in use

  // --- Banners and single pictures

  static Load LoadEventBanner(Name name) { return Picture("eventbanner/" + name, name); }
  static MaterialLoad LoadEventBannerMaterial(Name name) { return Shared("eventbanner/" + name, name); }
  static void UnloadEventBannerMaterial(Name name) { EndShared("eventbanner/" + name, name); }
  static Load LoadPackBanner(Name name) { return Picture("packbanner/" + name, name); }
  static MaterialLoad LoadPackBannerMaterial(Name name) { return Shared("packbanner/" + name, name); }
  static void UnloadPackBannerMaterial(Name name) { EndShared("packbanner/" + name, name); }
  static MaterialLoad LoadTutorialMaterial(Name name) { return Shared("tutorial/" + name, name); }
  static void UnloadTutorialMaterial(Name name) { EndShared("tutorial/" + name, name); }
  static Load LoadHomeButton(Name name) { return Picture("homebutton/" + name, name); }
  static Load LoadHomeBG(Name name) { return Picture("homebg/" + name, name); }
  static Load LoadSeasonlogo(Name name) { return Sprite("seasonlogo/" + name, name); }
  static Load LoadTips() { return Text("tips/tips", "tips"); }

  // --- Items, tags and coins

  static Load LoadAllEvItems();  // KEPT
  static Load LoadEvItem(Name item, bool isName) { return Picture(EV_ITEM, EvItem(item, isName), KEPT); }
  static void UnloadEvItem() { EndUse(EV_ITEM, false); }
  static MaterialLoad LoadEvItemMaterial(Name item, bool isName) { return Shared(EV_ITEM, EvItem(item, isName)); }
  static void UnloadEvItemMaterial(Name item, bool isName) { EndShared(EV_ITEM, EvItem(item, isName)); }
  static MaterialLoad LoadTagIconMaterial(Name icon) { return Shared("tag/icon/" + icon, icon); }
  static void UnloadTagIconMaterial(Name icon) { EndShared("tag/icon/" + icon, icon); }
  static MaterialLoad LoadTagBaseMaterial(Name base) { return Shared("tag/baselevel/" + base, base); }
  static void UnloadTagBaseMaterial(Name base) { EndShared("tag/baselevel/" + base, base); }
  static MaterialLoad LoadEventCoinMaterial(Name coinId, Name type) { return Shared("eventcoin/" + coinId, type); }
  static void UnloadEventCoinMaterial(Name coinId, Name type) { EndShared("eventcoin/" + coinId, type); }
  static MaterialLoad LoadSkillFilterIconMaterial(Name id) { return Shared(SkillFilter(id), "skillfilter_" + id); }
  static void UnloadSkillFilterIconMaterial(Name id) { EndShared(SkillFilter(id), "skillfilter_" + id); }
  static void UnloadSkillFilterIconMaterial() { MaterialManager::UnloadAllMaterials("skillfilter/"); }  // all

  // --- Stamps

  static SearchAll PreloadStamps(Names stampIds);  // KEPT; those that a content server has
  static void UnloadStamps(Names stampIds);        // with all uses of their thumbnails
  static Search SearchCommonStamp(Name id) { return Find("stamp/" + id, id + "_common"); }
  static Load LoadStamp(Name id, Name type) { return Template("stamp/" + id, id + "_" + type); }
  static MaterialLoad LoadStampThumbnailMaterial(Name id) { return Shared("stamp/" + id, id + "_thumb"); }
  static void UnloadStampThumbnailMaterial(Name id, bool forced) { EndShared("stamp/" + id, id + "_thumb", forced); }

  // --- Battles

  static Search LoadBattleParticle() { return Find(PARTICLE, {}, KEPT); }
  static Load LoadBattleParticle(Name name, bool autoUnload) { return Template(PARTICLE, name, autoUnload); }
  static Load LoadBattleSkillParticle(Name skillName) { return Template(PARTICLE, skillName); }
  static Load LoadBattleParticleMapper() { return One<SkillAssetMap>(PARTICLE, "SkillAssetMap", AUTO); }
  static void UnloadBattleParticle(bool force) { EndUse(PARTICLE, force); }
  static Load LoadStageCylinder(Name stageId) { return Picture("stage/" + stageId, stageId + "_merged"); }
  static Load LoadStageCube(Name stageId) { return Picture("stage/" + stageId, stageId); }
  static Load LoadStageSetting(Name stageId) { return Text("stage/" + stageId, stageId); }
  static Load LoadViewing(Name objectName) { return Template("ui/battle/viewing", objectName); }
  static Load LoadManaView(Name objectName) { return Template("ui/battle/mana", objectName); }
  static Load LoadDesireView(Name objectName) { return Template("ui/battle/desire", objectName); }
  static Load LoadBattleBoardAtlas(Name atlasName) { return Picture("battlegameboard/atlases", atlasName); }
  static Load LoadSpecialCell(Name cell) { return Template("battlegameboard/specialcells", cell, KEPT); }
  static void UnloadSpecialCell() { EndUse("battlegameboard/specialcells", true); }
  template <class T>
  static Load LoadBattleTopAsset(Name assetName) {
    return One<T>("battletop/battletop", assetName, KEPT);
  }
  static void UnloadBattleTop() { EndUse("battletop/battletop", true); }

  // --- Gacha: all KEPT

  static Load LoadGachaMachine() { return Template("gacha/gacha", "GachaMachine", KEPT); }
  static Load LoadGachaPiece(Name pieceName) { return Template("gacha/gacha", pieceName, KEPT); }
  static Load LoadGachaCoin() { return Template("gacha/gacha", "GachaStone_Coin", KEPT); }
  static Load LoadGachaLever(Name leverName) { return Template("gacha/gacha", "Lever_" + leverName, KEPT); }
  static void UnloadGacha() { EndUse("gacha/gacha", true); }
  static Load LoadMashGacha() { return Template("canvas/mashgacha", "09-2D MashGacha Canvas", KEPT); }
  static void UnloadMashGacha() { AssetBundleManager::UnloadAssetBundle("canvas/mashgacha", false, true); }
  static Load LoadGachaStone(Name name) { return Template(GACHA_STONE, "GachaStone2D_" + name, KEPT); }
  static Load LoadGachaStoneTexture(Name name) { return Picture(GACHA_STONE, "Stone_" + name, KEPT); }
  static Load LoadEventCoinTexture(Name name) { return Picture(GACHA_STONE, "EventCoin_" + name, KEPT); }
  static void UnloadGachaStone() { EndUse(GACHA_STONE, true); }

  // --- Canvases

  static SearchAll LoadCanvasBundles(Names directories);  // KEPT
  static void UnloadCanvasBundles(Names directories);
  static Load LoadCanvasAsset(Name directory, Name assetName) { return Template("canvas/" + directory, assetName); }
  // The template itself; null when there is none, and what fails is raised. KEPT
  static Task<std::shared_ptr<SceneTemplate>> Canvas(std::string directory, std::string assetName);
  static Task<std::shared_ptr<SceneTemplate>> Thumbnail(Name assetName) { return Canvas("thumbnail", assetName); }
  static Search PreloadCardDetailBackground() { return Find("canvas/card_detail_bg", {}, KEPT); }
  static void UnloadCardDetailBackground();  // with all uses of its materials

  // Copies the template below the parent and hands over the copy's component T. Nothing happens when the load fails or
  // the parent is gone.
  template <class T>
  static Steps LoadAndCreateView(std::function<Load()> request, std::function<void(T&)> callback, SceneObject* parent) {
    auto created = [callback = std::move(callback)](SceneObject& view) {
      T* component = view.GetComponent<T>();
      if (!component) throw std::runtime_error("A template lacks the component of its view: " + view.name);
      if (callback) callback(*component);
    };
    return CreateView(std::move(request), std::move(created), parent, parent != nullptr);
  }
  // The same for a task; the copy takes the parent's layer. Empty when it is given up or the parent is gone; what fails
  // is raised. In any case the caller ends one use of the bundle.
  template <class T>
  static Task<Handle<T>> LoadAndCreateViewAsync(AssetName name, SceneObject* parent, CancellationToken token) {
    const ObjectRef view = co_await CreateViewAsync(std::move(name), parent, std::move(token));
    co_return view ? view->GetComponent<T>() : nullptr;
  }

 private:
  static constexpr bool KEPT = false, AUTO = true;
  static inline const std::string EV_ITEM = "evitem/evitem", PARTICLE = "battleparticle/battleparticle",
                                  GACHA_STONE = "gacha/gachastone2d";
  static std::string Chara(Name id, Name type) { return "chara/" + type + "/" + id; }
  static std::string EvItem(Name item, bool isName) { return isName ? item + "_name" : item; }
  static std::string SkillFilter(Name skillId);
  static std::vector<std::string> NamesBelow(Names directories);

  template <class T>
  static Load One(Name bundle, Name asset, bool autoUnload) {
    return AssetBundleManager::LoadAssetAsync<T>(bundle, asset, LoadAssetType::Asset, autoUnload);
  }
  static Load Picture(Name bundle, Name asset, bool autoUnload = AUTO);
  static Load Sprite(Name bundle, Name asset);
  static Load Text(Name bundle, Name asset);
  static Load Template(Name bundle, Name asset, bool autoUnload = AUTO);
  static Search Find(Name bundle, Name asset, bool autoUnload = AUTO);
  static void EndUse(Name bundle, bool forced) { AssetBundleManager::UnloadAssetBundle(bundle, forced); }
  static MaterialLoad Shared(Name bundle, Name asset) { return MaterialManager::LoadMaterialAsync(bundle, asset); }
  static void EndShared(Name bundle, Name asset, bool forced = false);

  static Steps CreateView(std::function<Load()> request, std::function<void(SceneObject&)> created, ObjectRef parent,
                          bool hasParent);
  static Task<ObjectRef> CreateViewAsync(AssetName name, ObjectRef parent, CancellationToken token);
};

}  // namespace game
