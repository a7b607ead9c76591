/*
 * Builds the alerts for friends, nicknames, comments, stamps and profile tags. Most are single
 * calls of Tell for a result or Ask for a confirmation. Tag selection lists its own buttons to
 * tell two slots apart. The last three ask for text through InputAlert, whose callback gets the
 * alert itself and can read from it what was entered.
 */
#include "game/ui/alerts/profile_alerts.h"

#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace AlertsFactory {

Alert& CreateFriendDelete(const CanvasAlert::Callback& callback) {
  // Gives its own labels, so that the button names the act of ending the friendship.
  return Ask("戦友解除", FRIEND_DELETE, callback, "解 除", "キャンセル");
}

Alert& CreateFriendDeleteResult(const std::string& friendName, const CanvasAlert::Callback& callback) {
  return Tell("戦友解除", {FRIEND_DELETE_RESULT, friendName}, callback);
}

Alert& CreateFriendApplySuccess(const CanvasAlert::Callback& callback) {
  return Tell("戦友", FRIEND_APPLY_SUCCESS, callback);
}

Alert& CreateFriendApplyMax(const CanvasAlert::Callback& callback) {
  return Tell("戦友", FRIEND_APPLY_MAX, callback);
}

Alert& CreateFriendAgreeMax(const CanvasAlert::Callback& callback) {
  return Tell("戦友", FRIEND_AGREE_MAX, callback);
}

Alert& CreateFriendDisagreeResult(const std::string& friendName, const CanvasAlert::Callback& callback) {
  return Tell("戦友", {FRIEND_DISAGREE_RESULT, friendName}, callback);
}

Alert& CreateUsernameConfirm(const std::string& newName, const CanvasAlert::Callback& callback) {
  // The name is quoted on a line of its own, so the player can check exactly what was entered.
  return Ask("ニックネームの確認", "\"" + newName + "\"\nでよろしいですか？", callback);
}

Alert& CreateChangeUsernameSuccess(const CanvasAlert::Callback& callback) {
  return Tell("変更完了", "ニックネームを変更しました。", callback);
}

Alert& CreateInputUserCommentConfirm(const std::string& newComment, const CanvasAlert::Callback& callback) {
  return Ask("自己紹介の確認", "\"" + newComment + "\"\nでよろしいですか？", callback);
}

Alert& CreateChangeUserCommentSuccess(const CanvasAlert::Callback& callback) {
  return Tell("変更完了", "コメントを変更しました。", callback);
}

Alert& CreateHowToGetThisStamp(const std::string& text, const CanvasAlert::Callback& callback) {
  return Tell("入手方法", {HOWTOGET_STAMP, text}, callback);
}

Alert& CreateChangeStampOtherPage(int to, int from, const CanvasAlert::Callback& callback) {
  // The text takes the page numbers as to first and then from; swapping them would reverse its
  // meaning.
  return Ask("スタンプ設定解除", {CHANGE_STAMP_OTHERPAGE, to, from}, callback);
}

Alert& CreateChangeStampSamePage(const CanvasAlert::Callback& callback) {
  return Ask("スタンプ設定解除確認", CHANGE_STAMP_SAMEPAGE, callback);
}

Alert& CreateCantSelectStampForTooMany(int maxNum, const CanvasAlert::Callback& callback) {
  // maxNum is only shown; the limit on the selection has to be kept by the caller.
  return Tell("スタンプ設定", {SELECT_AT_ONCE, maxNum}, callback);
}

Alert& CreateRegisterProfileTagConfirm(const std::string& currentTagName, const std::string& selectTagName,
                                       const CanvasAlert::Callback& callback) {
  // An empty current name means that no tag is set yet, and the text then asks to set the new one.
  // Otherwise it names both tags and asks to change from the old to the new.
  return Ask("プロフィール表示設定",
             currentTagName.empty()
                 ? "プロフィールに表示される\nプレイヤータグを\n「" + selectTagName + "」に設定しますか?"
                 : "プロフィールに表示される\nプレイヤータグを\n「" + currentTagName + "」から\n「" + selectTagName +
                       "」に変更しますか?",
             callback);
}

Alert& CreateSwapProfileTagsConfirm(const CanvasAlert::Callback& callback) {
  return Ask("プロフィール表示設定", "プロフィールに表示される\nプレイヤータグを\n1と2で入れ替えますか？", callback);
}

Alert& CreateRemoveAllProfileTagsConfirm(const CanvasAlert::Callback& callback) {
  return Ask("プロフィール表示設定", "プロフィールに表示される\nプレイヤータグの設定を\n解除しますか？", callback);
}

Alert& CreateRemoveProfileTagConfirm(const std::string& tagName, const CanvasAlert::Callback& callback) {
  return Ask("プロフィール表示設定", "プロフィールに設定中の\n「" + tagName + "」を\n解除しますか？", callback);
}

Alert& CreateNotProssessionTag(const CanvasAlert::Callback& callback) {
  return Tell("プロフィール表示設定", "このプレイヤータグは\n獲得していないため\n設定できません。", callback);
}

Alert& CreateRegisterSelectNumberTagConfirm(const std::string& selectTagName, const CanvasAlert::Callback& callback) {
  // The callback gets 1 or 2 as the slot to set. These numbers match the circled digits on the
  // labels, so the two must be changed together.
  const std::vector<AlertButton> buttons{
      {"①に設定", DARK_BROWN_2, 1}, {"②に設定", DARK_BROWN_2, 2}, AlertButton::Close("キャンセル")};
  return Alert::Create("プロフィール表示設定",
                       "プロフィールに表示される\nプレイヤータグを\n「" + selectTagName + "」に\n設定しますか？",
                       callback, buttons);
}

InputAlert& CreateInputUsername(const std::string& username, const InputAlert::Callback& callback) {
  // The limit of 8 stands in the message as well as in the field, and both have to agree.
  InputAlert& alert = InputAlert::Create("ニックネームの入力", "新しいニックネームを\n入力してください。(8文字以内)",
                                         {.text = username, .characterLimit = 8}, "入力完了", callback);
  // Also runs over the present username that the field starts with.
  alert.AddInputTextConverter(SpaceTextConverter);
  return alert;
}

// Everything reaches the one callback: the entry, and a tap on the terms with TERMS_INDEX. A
// callback therefore has to look at the index before it takes the name.
InputAlert& CreateInputUsernameAndTerms(const InputAlert::Callback& callback) {
  InputAlert& alert = InputAlert::Create("ニックネームの入力", "ニックネームを入力してください。\n(8文字以内)",
                                         {.characterLimit = 8}, "入力完了", callback);
  alert.AddInputTextConverter(SpaceTextConverter);
  // Goes the way of a button press, so the link needs no callback of its own. The lambda refers to
  // the alert and must not be used after it is gone.
  AlertBodies::AddLink(alert, "利用規約を読む", [&alert] { alert.OnButtonClick(InputAlert::TERMS_INDEX); });
  // Starts unchecked. The box does not hold back the positive button here, so the callback has to
  // ask IsChecked().
  alert.AddCheckBox("利用規約に同意する");
  // Create puts a close button on each input alert, so it can only be hidden afterwards.
  alert.GetAlertButton(AlertIndex::CLOSE)->SetActive(false);  // nobody plays without a name
  return alert;
}

InputAlert& CreateInputUserComment(const InputAlert::Callback& callback) {
  // The field is 260 high instead of the usual 124 to give room for a longer text. The limit of 30
  // is also written in the message and has to match it. It starts empty, so a present comment is
  // not offered for editing.
  return InputAlert::Create(
      "自己紹介の入力",
      "新しい自己紹介を入力して\nください。(30文字以内)\nバトルを盛り上げるような楽しい\nコメントを入れよう！\n"
      "※公序良俗に反したり個人を中傷\nするような投稿は削除いたします。",
      {.characterLimit = 30, .height = 260}, "入力完了", callback);
}

}  // namespace AlertsFactory

}  // namespace game
