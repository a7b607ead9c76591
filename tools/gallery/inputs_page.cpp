// The fields of the vector screens, each with what it lets through.
#include "game/ui/widgets/texts/name_search_header.h"
#include "game/ui/widgets/texts/text_input.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Makes a new plate on each call, because a display object can have just one parent.
std::shared_ptr<DisplayObjectContainer> FieldPlate() {
  auto plate = std::make_shared<MovieClip>();
  plate->AddChild(LinkageSWF::CreateRect(760, 120, CorvaneText::COLOR_BROWN_ULTRA_LIGHT));
  return plate;
}

// With a word beside it on whether its text can be used.
void AddField(Column& page, float y, const char* heading, std::shared_ptr<InputTextView> field, const char* text) {
  page.Heading(heading, y);
  page.Add(field, 40, y + 58);
  AppDisplayObjectContainer::Scale(*field, 0.85f);
  field->SetPlaceholderText("押して入力");
  auto verdict = page.Text("", 720, y + 94, 28, TextFormat::LEFT, 264);
  // Subscribes before SetText below, so that a change raised by the starting text reaches the
  // verdict too. The handler holds the verdict by shared pointer.
  const Subscription typed = field->InputTextChangeEvent([verdict](const InputTextChangeEventArg& change) {
    verdict->SetText(change.IsValidate ? "○ 使えます" : "× 使えません");
  });
  field->SetText(text);
  // The subscription is a local here; handing it to the page lets it outlast this function.
  page.Keep(typed);
}

// Sections stand 200 apart. Within each, the field begins 58 below the heading, and the search
// header at 1058 keeps the same distance from its own.
void Build() {
  Column page(1200, 6);
  AddField(page, 0, "名前（空白なしで8文字まで）", std::make_shared<InputUsernameView>(FieldPlate()), "");
  AddField(page, 200, "デッキ名（10文字まで）", std::make_shared<InputDeckNameView>(FieldPlate()), "竜の速攻 2");
  AddField(page, 400, "ユーザーID（12桁）", std::make_shared<InputUserIdView>(FieldPlate()), "482015367904");
  AddField(page, 600, "お問い合わせID（数字）", std::make_shared<InputContactIdView>(FieldPlate(), 60, 10),
           "302817645");
  AddField(page, 800, "合言葉（英数字）", std::make_shared<InputPasscodeView>(FieldPlate(), 60, 12), "Koma2026");
  page.Heading("名前で探す", 1000);
  page.Add(std::make_shared<NameSearchHeaderView>(nullptr, nullptr), 0, 1058)->SetNameSearchText("サンドラ", false);
}

const Page INPUTS{"inputs", "入力", [] { BuildWithArtwork({LinkageSWF::CARD_BOX}, Build); }};

}  // namespace
}  // namespace gallery
