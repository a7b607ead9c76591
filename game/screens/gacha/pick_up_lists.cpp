/*
 * Builds the two screens on which a player picks a character or a group for a gacha. One list
 * controller serves both, and a small struct for each kind supplies the models, the cell, the
 * header symbol, the request and the id to mark. When the server has accepted a choice, the shared
 * list model is changed and the visible cells are refreshed from it. The detail button of a group
 * cell pushes the character list of that group on top.
 */
#include "game/screens/gacha/pick_up_lists.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/gacha.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/endpoints.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/card_tribe_cells.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

void ShowCard(const MetaCard& card) {
  CardDetailFactory::PresentOther(card, std::nullopt, nullptr);
}

// The mark starts hidden. With the mouse off for it and its children, it takes no touches from
// what lies under it.
std::shared_ptr<MovieClip> AddCheck(DisplayObjectContainer& cell, float y) {
  const auto check = LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, "PieceChecked");
  check->mouseEnabled = check->mouseChildrenEnabled = check->visible = false;
  return ChromeParts::Place(cell, check, 918, y);
}

class GachaPSCharaCell : public AbstractCardTribeCell {
 public:
  static constexpr Vector2 SIZE{975, 335};

  // The second callback has no name because ShowDetail does nothing for characters; it is there so
  // that ShowCell can construct both kinds of cell alike.
  GachaPSCharaCell(std::function<void(const PSCharaModel&)> select, std::function<void(const PSCharaModel&)>)
      : AbstractCardTribeCell(
            LinkageSWF::CreateMovieClip(LinkageSWF::CARD_TRIBE_CELL, "CardTribeCellWithName"),
            [this](auto&&...) { ShowCard(shown_.PSChara); },
            [this, select](auto&&...) {
              // select is empty in a list that can only be looked at, and calling an empty
              // std::function would throw.
              if (select) select(shown_);
            }) {
    header_ = AddDestroyableItem(std::make_shared<CardTribeCellHeader>(AsMovieClip(Asset(), "name_mc")));
    Asset()->AddChildAt(header_, 0);
    AddButton(select ? ButtonType::SELECT : ButtonType::NONE);
    Button().SetEnabled(select != nullptr);
    check_ = AddCheck(*Asset(), 120);
  }

  void Update(const PSCharaModel& character) {
    shown_ = character;
    header_->Update(character.PSChara->Tribe, character.PSChara.get());
    SetBodyColor(character.PSChara->Tribe, false);
    SetBodyParameters(character.PSChara);
  }

  // The chosen entry shows the check and cannot be chosen again, which spares a request that would
  // change nothing.
  void UpdateButton(bool isSelected) {
    check_->visible = isSelected;
    Button().SetEnabled(!isSelected);
  }

 private:
  // What the cell shows now. The callbacks read it when tapped, so a reused cell acts on its
  // current entry and not on the one it was built for.
  PSCharaModel shown_;
  std::shared_ptr<CardTribeCellHeader> header_;
  std::shared_ptr<MovieClip> check_;
};

class GachaPSGroupCell : public AbstractCell {
 public:
  static constexpr Vector2 SIZE{966, 254};

  GachaPSGroupCell(std::function<void(const PSGroupModel&)> select,
                   std::function<void(const PSGroupModel&)> showDetail) {
    AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::GACHA, "PickUpGroupCell"));
    thumbnail_ = CardThumbnailSwf::Create([this](auto&) { ShowCard(shown_.PSChara()); }, false, false);
    ChromeParts::Place(*Asset(), thumbnail_, 30, 30);
    name_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<CharacterNameText>(660, 36)), 252, 41);
    others_ = ChromeParts::Place(
        *Asset(), ChromeParts::Field(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_CREAM, 32, 0, 200), 252, 146);
    // Both buttons pass the group that is shown at the moment of the tap; only the action is
    // copied into them.
    const auto addButton = [this](std::string_view part, const auto& action) {
      return AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), part), [this, action] { action(shown_); }));
    };
    addButton("detail_btn", showDetail);
    select_ = addButton("select_btn", select);
    check_ = AddCheck(*Asset(), 114);
  }

  void Update(const PSGroupModel& group) {
    shown_ = group;
    thumbnail_->Update(group.PSChara(), CardSort::GETTIME);
    name_->SetText(group.PSGroupingName, "");
    // The pictured character is left out of the count: a group of 3 reads 他2体.
    others_->SetText("他" + NumberText(group.PSGroupCharaList->Count() - 1) + "体");
  }

  void UpdateButton(bool isSelected) {
    check_->visible = isSelected;
    select_->SetEnabled(!isSelected);
  }

  // Unlike the name and the buttons, the thumbnail was not handed to AddDestroyableItem, so it is
  // ended here, ahead of the base class.
  void Destroy() override {
    EndView(thumbnail_);
    AbstractCell::Destroy();
  }

 private:
  PSGroupModel shown_;
  std::shared_ptr<CardThumbnailSwf> thumbnail_;
  std::shared_ptr<CharacterNameText> name_;
  std::shared_ptr<TextField> others_;
  std::shared_ptr<UIButtonSwf> select_;
  std::shared_ptr<MovieClip> check_;
};

struct Characters {
  using List = PSCharaListModel;
  using Entry = PSCharaModel;
  using Cell = GachaPSCharaCell;
  static constexpr std::string_view HEADER = "PickUpCharaSelectText";
  static APIRequest Select(const std::string& gachaId, const Entry& entry) {
    return Endpoints::GachaSelectPSAPI(gachaId, entry.PSSort);
  }
  static int IdOf(const Entry& entry) { return entry.PSSort; }
};

// The id of a group is a string where that of a character is an int, so IdOf returns what the
// Select of the matching list model takes.
struct Groups {
  using List = PSGroupListModel;
  using Entry = PSGroupModel;
  using Cell = GachaPSGroupCell;
  static constexpr std::string_view HEADER = "PickUpGroupSelectText";
  static APIRequest Select(const std::string& gachaId, const Entry& entry) {
    return Endpoints::GachaSelectPSAPIWithGroup(gachaId, entry.PSGroupingId);
  }
  static std::string IdOf(const Entry& entry) { return entry.PSGroupingId; }
};

// A further Kind has to offer List, Entry, Cell, HEADER, Select and IdOf. Its Cell needs SIZE,
// Update, UpdateButton and a constructor that takes the two callbacks.
template <class Kind>
class GachaPSListViewController : public AppViewController {
 public:
  using List = typename Kind::List;
  using Entry = typename Kind::Entry;
  using Cell = typename Kind::Cell;

  GachaPSListViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                            std::string gachaId, std::shared_ptr<List> list, bool isSelectable)
      : AppViewController(container, content, std::move(title)),
        gachaId_(std::move(gachaId)),
        list_(std::move(list)),
        isSelectable_(isSelectable) {}

  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    EndView(table_);
  }

 private:
  Task<> Enter() override {
    // Has to be done before AddListView, since the cells and the header are created from symbols
    // of these bundles.
    co_await LoadSwfBundles(LinkageSWF::CARD_TRIBE_CELL, LinkageSWF::GACHA);
    AddListView();
  }

  void AddListView() {
    constexpr float PADDING = 30, BELOW_HEADER = 40;
    const Rectangle area =
        LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, LayoutUtils::TAB_BAR_H, true, true);
    table_ = View().AddChild(std::make_shared<SectionTableView>(area, PADDING, PADDING, PADDING));
    table_->DelegateNumOfCellsInSection = [this](int) { return list_->Count(); };
    table_->DelegateCellSize = [](IndexPath) { return Cell::SIZE; };
    table_->DelegateCell = [this](IndexPath path) { return ShowCell(path.Index); };
    if (isSelectable_)
      table_->AddItemToTop(LinkageSWF::CreateMovieClip(LinkageSWF::GACHA, Kind::HEADER), PADDING, BELOW_HEADER, true);
    table_->UpdateVisibleCells();
  }

  // The callbacks are bound once, when a cell is built, and get their entry from the cell itself.
  // What differs between entries is therefore set below, for new and reused cells alike.
  std::shared_ptr<DisplayObject> ShowCell(int index) {
    auto cell = table_->template ReuseCell<Cell>();
    if (!cell) {
      std::function<void(const Entry&)> select;
      // Stays empty when nothing can be chosen, by which the character cell knows to show no
      // button.
      if (isSelectable_) select = WhileAlive([this](const Entry& entry) { Run(Select(entry), OnFailure::STAY); });
      cell = std::make_shared<Cell>(select, WhileAlive([this](const Entry& entry) { ShowDetail(entry); }));
    }
    const Entry& entry = (*list_)[index];
    // Select needs it to find the entry of a visible cell again.
    cell->Index = index;
    cell->Update(entry);
    if (isSelectable_) cell->UpdateButton(list_->IsSelected(entry));
    return cell;
  }

  // The entry comes by value: the coroutine goes on after the tap has returned, and by then the
  // cell that passed it may show another one.
  Task<> Select(Entry entry) {
    // Held across the await until the coroutine ends, by an exception too.
    const InputLock lock;
    APICacheTable::Unset(APICacheKeys::GACHA_LIST);  // the choice may count although its answer is lost
    co_await Kind::Select(gachaId_, entry).SendAsync();
    // Reached only when the request did not throw, so a refused choice leaves the mark where it
    // was.
    list_->Select(Kind::IdOf(entry));
    // The old and the new choice may both be in sight, so the visible cells are all refreshed.
    // Those that scroll in later get their state from ShowCell.
    for (const auto& cell : table_->template VisibleCells<Cell>())
      cell->UpdateButton(list_->IsSelected((*list_)[cell->Index]));
  }

  void ShowDetail(const Entry& entry) {
    // Dropped at compile time for characters, whose entry therefore needs no PSGroupCharaList.
    if constexpr (std::is_same_v<Kind, Groups>) Push(MakePSCharaList(Container(), gachaId_, entry.PSGroupCharaList));
  }

  std::string gachaId_;
  std::shared_ptr<List> list_;
  bool isSelectable_;
  std::shared_ptr<SectionTableView> table_;
};

}  // namespace

ScreenPtr MakePSCharaList(DisplayObjectContainer& container, std::string gachaId,
                          std::shared_ptr<PSCharaListModel> list) {
  // Read ahead of the call below, which moves the list away: the order in which arguments are
  // evaluated is not one to rely on.
  const bool isSelectable = list->IsSelectable();
  return std::make_shared<GachaPSListViewController<Characters>>(
      container, isSelectable ? Content::GACHA_PS_CHARA : Content::GACHA_PS_GROUP_CHARA,
      isSelectable ? "選択ピックアップ駒指定" : "駒グループ詳細", std::move(gachaId), std::move(list), isSelectable);
}

ScreenPtr MakePSGroupList(DisplayObjectContainer& container, std::string gachaId,
                          std::shared_ptr<PSGroupListModel> list) {
  return std::make_shared<GachaPSListViewController<Groups>>(
      container, Content::GACHA_PS_GROUP, "選択ピックアップ駒グループ指定", std::move(gachaId), std::move(list), true);
}

}  // namespace game
