/*
 * Turns a wish to write to the team into a mailto link that the platform's device opens. The three
 * form functions pick a stored recipient, build a subject with Title and a text with Body, and
 * pass them to the four-argument Open, which logs the page view and then calls OpenMailer.
 * SetAddresses has to run before them, since both recipients are empty until then.
 */
#include "game/base/device/mail.h"

#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "game/base/loggers.h"
#include "game/base/text/url_utils.h"
#include "game/base/version.h"

namespace game::Mail {
namespace {

constexpr std::string_view CONTACT =
    "こちらにお問い合わせ内容をご記入ください。\n\n"
    "■問題発生日時\n\n"
    "■どこで\n（決戦名・コロシアム名・シーズンマッチ・タイトル画面 など）\n\n"
    "■どのような操作をおこなった際に\n（対戦中・決戦クリア時・ログインしようとした時 など）\n\n"
    "■どのくらいの頻度で\n（毎回必ず起きる・頻繁に起きるが起きないこともある・時々起きる・一度だけ起きた など）\n\n"
    "■どのような事象が発生したか\n\n"
    "■エラーが表示された場合、正確なエラー文言\n\n"
    "■お問い合わせ内容\n\n"
    "※可能でしたら問題発生時の画面キャプチャーの添付もお願いします。";
constexpr std::string_view REQUEST =
    "※こちらにご意見・ご要望内容をご記入ください。\n"
    "※本メールに個人情報を入力する行為はお控えください。\n"
    "※ご意見・ご要望へのご連絡内容に回答はしておりません。返信を希望される場合は「お問い合わせ」よりご連絡ください。";
constexpr std::string_view REAL_EVENT =
    "リアルイベントに関するお問い合わせ内容をご記入ください。\n"
    "応募内容や当選に関するお問い合わせは、【応募者】ご本人様からご連絡いただくようお願いいたします。\n\n"
    "■お客様のプレイヤーID\n\n"
    "■応募時にご入力のメールアドレス\n\n"
    "■応募時にご入力の同伴者のプレイヤーID（全員分）\n"
    "※応募者ご本人様からのご連絡で、同伴者応募があるイベントの場合はご記入ください。\n\n"
    "■イベント名\n※開催会場が複数あるイベントの場合は、会場名もご記入ください。\n\n"
    "■お問い合わせ内容";

Addresses& Ours() {
  static Addresses addresses;
  return addresses;
}

}  // namespace

// Address and subject enter the link as they are, so they must not hold characters that mean
// something in a link: a '&' would begin a new field.
void OpenMailer(std::string_view address, std::string_view subject, std::string_view body) {
  GamePlatform().device->OpenUrl(Format("mailto:{0}?subject={1}&body={2}", {address, subject, UrlUtils::Escape(body)}));
}

void SetAddresses(Addresses addresses) {
  Ours() = std::move(addresses);
}

void Open(std::string_view title, std::string_view message) {
  OpenMailer("", title, message);
}

// The address doubles as the target of the page view. The logger may drop the entry, for instance
// without a valid session, but the mailer opens either way.
void Open(std::string_view address, std::string_view title, std::string_view body, std::string_view callFrom) {
  WebPageViewLogger::SendIfPossible(callFrom, address);
  OpenMailer(address, title, body);
}

void OpenContact(std::uint64_t userId, std::string_view callFrom) {
  Open(Ours().support, Title("お問い合わせ"), Body(CONTACT, userId), callFrom);
}

void OpenRequest(std::uint64_t userId, std::string_view callFrom) {
  Open(Ours().feedback, Title("ご意見・ご要望"), Body(REQUEST, userId), callFrom);
}

void OpenRealEventContact(std::uint64_t userId, std::string_view callFrom) {
  Open(Ours().support, Title("リアルイベントに関するお問い合わせ"), Body(REAL_EVENT, userId), callFrom);
}

std::string Title(std::string_view title) {
  return "【ケストロヴァ】" + std::string(title);
}

// The details stand below a divider, so the player can fill in the template above without touching
// them.
std::string Body(std::string_view message, std::uint64_t userId) {
  const Device& device = *GamePlatform().device;
  return std::string(message) + Format(
                                    "\n\n====================\n以下は削除せずにそのままお送りください。\n"
                                    "[お問い合わせID] {0}\n[OS] {1}\n[App_ver] {2}\n[Device] {3}",
                                    {NumberText(userId), device.OperatingSystem(), ApplicationVersion, device.Model()});
}

}  // namespace game::Mail
