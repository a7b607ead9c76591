/*
 * Maps message keys to the Japanese texts that the alerts show. Many texts have numbered places
 * such as {0}, which Words fills in the order of its values, so a caller has to pass what the text
 * expects, in that order. Nothing here checks their number or meaning.
 */
#include "game/ui/alerts/alert_message.h"

#include <stdexcept>

namespace game::AlertMessage {

// The views point to string literals and stay valid for as long as the program runs. The switch
// has no default: a value without a case falls through to the exception at the end.
std::string_view ToMessage(Message message) {
  using enum Message;
  // clang-format off
  switch (message) {
    case CONFIRM_APP_QUIT: return "ゲームを終了しますか？";
    // The place takes the number that is lacking, not the price.
    case SHORT_STAR_PIECE: return "星のかけらが{0}個足りません。\n購入しますか？";
    // The same shortage without the question, so it also fits an alert that has just a close
    // button.
    case SHORT_STAR_PIECE_DISABLED: return "星のかけらが{0}個足りません。";
    case ALREADY_MAX_STAMINA: return "体力は上限に達しています。";
    case NOT_FOUND: return "ページが見つかりませんでした。インターネット接続を確認してください。";
    case SHORT_STORAGE: return "データ容量が不足しています。\n不要なデータを消して再度起動してください。";
    case SHORT_GOLD: return "{0}ゴールド足りません。駒を売却しますか?";
    // Takes the name of the currency, where SHORT_GOLD takes a number.
    case SHORT_EVENTCOIN_GACHA: return "{0}が足りないので、ガチャを引けません。";
    case DEACTIVE_EVENT: return "{0}は開催中ではありません";
    case SHORT_STAMINA: return "最大体力が不足しているためバトルできません。{0}必要です。";
    case EMPTY_OPPONENT: return "対戦相手が見つかりませんでした。";
    case OFFLINE_OPPONENT: return "{0}は現在オフラインです。";
    case CANT_SALE_FOR_TOO_MANY: return "一度に{0}個まで売却できます。";
    // Takes the name of the place where the piece serves as leader.
    case CANT_SALE_FOR_LEADER_CARD: return "{0}でリーダーとして使用中なので売却できません。";
    case CANT_SALE_FOR_FAVORITE_CARD: return "お気に入り駒は売却できません。";
    case CANT_SALE_FOR_CREATE_DECK: return "デッキを1つも作成できなくなるので売却できません。";
    case CANT_SALE_FOR_PROTECT: return "保護されている駒は売却できません。";
    case CANT_SALE_FOR_EMPTY: return "駒を選択してください。";
    // The value stands on a line of its own above the question, so it should be a complete remark.
    case SALE_CARD_STATE_CHECK: return "{0}\n本当に売却しますか?";
    case SALE_CARD: return "売却してもよろしいですか?";
    case INCLUDE_A_RANK_NORMAL_CARDS_SALE: return "A以上の通常駒が含まれています。売却してもよろしいですか?";
    // Four values: name, count, gold, reverse coins. With 2, 300 and 4 after the name it tells of
    // 2 pieces sold for 300 gold and 4 reverse coins.
    case CARD_SALE_AFTER: return "{0}を{1}体、合計{2}ゴールドと{3}逆転コインで売却しました。";
    // Three values, since items bring gold alone.
    case SALE_EVOLUTION_ITEM_RESULT: return "{0}を{1}個、合計{2}ゴールドで売却しました。";
    case INVALID_DECK_NO: return "デッキ{0}は使用できません。";
    case CANT_EDIT_DECK_REASON_COST_MAX: return "最大コストを超えるため選択できません。";
    case CANT_EDIT_DECK_REASON_BAN: return "使用禁止の駒を選択することができません。";
    case CANT_EDIT_DECK_REASON_BUSY: return "既にデッキに含まれています。";
    case CANT_EDIT_DECK_REASON_FULL: return "{0}個選択済みです。\nこれ以上選択できません。";
    case CANT_EDIT_DECK_REASON_SHORT_CARD: return "合計{0}個設定してください。";
    case INCOMPLETE_DECK_REASON_COSTOVER: return "コストオーバーしています。\n編集しなおしてください。";
    case CANT_CHANGE_LEADER: return "デッキを作成してください。";
    case UNAVAILABLE_ITEM: return "購入可能数が上限に達しており、これ以上購入できません。";
    case RECOVERY_STAMINA: return "体力が回復しました。";
    case ADD_CARD_BOX: return "駒の保有数上限が{0}になりました。";
    case CONTINUE_GAME: return "バトルをリトライします。";
    case STAR_PIECE_PURCHASED: return "星のかけらを購入しました。";
    case SPECIAL_PACK_PURCHASED: return "{0}を購入しました。";
    case RECOVERY_PURCHASE_SUCCESS: return "正常に終了していない購入処理が完了しました。";
    case REMAINING_PURCHASED_RECEIPT_INVALID: return "未確定の星のかけらの購入を確認しましたが、無効な購入でした。";
    case REMAINING_PURCHASED_RECEIPT_CONFIRM: return "星のかけらの購入途中だったので、復元します。";
    case FRIEND_DELETE: return "本当に戦友を解除しますか？";
    case FRIEND_DELETE_RESULT: return "{0}と戦友でなくなりました";
    case FRIEND_APPLY_SUCCESS: return "戦友申請を送りました。";
    case FRIEND_APPLY_MAX: return "自分の戦友数が上限に\n達しているため、申請できません。";
    case FRIEND_AGREE_MAX: return "戦友数が上限に達しているため、承認できません。";
    case FRIEND_DISAGREE_RESULT: return "{0}からの戦友申請を断りました。";
    case HISTORY_EMPTY: return "戦歴はまだありません。";
    // The pieces of the literal are joined without a gap, even inside a word. A line break on the
    // screen comes from \n, not from where the source is split.
    case PREMIUM_GACHA_CONFIRM: return "星のかけら{0}個を使って、\nガチャを引きますか？\n\n※駒箱超過分はギフトBOXに送られ"
        "ます。ギフトの受取期限にご注意ください。";
    case GOLD_GACHA_CONFIRM: return "{0}ゴールドを使って、\nガチャを引きますか？\n\n※駒箱超過分はギフトBOXに送られます"
        "。ギフトの受取期限にご注意ください。";
    // Name and number stand side by side with no counter between or after them, unlike the ticket
    // text below.
    case EVENTCOIN_GACHA_CONFIRM: return "{0}{1}を使って、ガチャを引きますか？\n\n※駒箱超過分はギフトBOXに送られます。ギ"
        "フトの受取期限にご注意ください。";
    case TICKET_GACHA_CONFIRM: return "{0}{1}枚を使って、ガチャを引きますか？\n\n※駒箱超過分はギフトBOXに送られます。"
        "ギフトの受取期限にご注意ください。";
    // Five values: the name of the full box, then held and maximum for the normal box, then the
    // same pair for the strengthening box.
    case MAX_BOX_SLOT: return "{0}の最大保有数に達しています。\n\n<現在の保有数>\n通常箱 {1} / {2}\n強化"
        "箱 {3} / {4}";
    case CLIPBOARD_COPY: return "コピーしました。";
    case CANNOT_SEARCH_OWN_ID: return "自分自身のプレイヤーIDを検索することはできません。";
    // Warns that the data of a running battle is lost too, while player information stays.
    case CLEAR_CACHE: return "アプリ内のキャッシュが全て削除されることで、動作が改善される可能性があります。\n（対戦中"
        "のバトルデータも削除されます。プレイヤー情報は削除されません。）\nキャッシュ削除後、ゲー"
        "ム開始時に再度データのダウンロードが必要になります。\nダウンロードが完了するまで、ゲーム"
        "はプレイできません。\nキャッシュ削除を行いますか？";
    case CLEAR_CACHE_CONFIRMATION: return "アプリインストール後にダウンロードされたデータは全て削除されます。プレイデータは削除され"
        "ません。\n大量に通信が発生し時間が\nかかる可能性がございます。\n端末の空き容量が不十分の"
        "\n場合、ダウンロードを実行できないことがあります。\nキャッシュ削除を行いますか？";
    // Speaks of old, unneeded data alone, so it must not stand before a complete deletion.
    case CLEAR_CACHE_UNUSED: return "不要になった古いキャッシュを削除します。\n\nキャッシュ削除を行いますか？";
    case ASSET_MODIFIED: return "データが更新されました。タイトル画面に戻り、最新データをダウンロードします。";
    case AREA_LIMIT: return "現在公開されているクエストは\n全てクリアしました。\nアップデートをお待ち下さい。";
    case CLEAR_COLOSSEUM: return "すべての報酬を獲得している為このイベントへ参加することができません。";
    // Two keys share this text, so a change to it shows in both places.
    case RECOVERY_PURCHASE_CONFIRM:
    case UNCOMPLETE_PURCHASE_SYNC: return "正常に終了していない購入、またはコンビニでのお支払いの購入処理を完了させます。\n\n※通信"
        "切断で購入処理が中断された場合にこの画面が表示されることがあります。\n※この処理で追加の"
        "購入は発生しません。\n※端末のアカウントが正しくログイン出来ているか併せてご確認ください"
        "。";
    case PROBLEM_REPORT_SUCCESS: return "ご報告ありがとうございました。\n調査結果等については個別に回答しておりませんので、予めご"
        "了承ください。";
    case CONFIRM_MAIL_APP: return "メールアプリを起動します。よろしいですか？";
    case CONFIRM_MAIL_APP_FOR_REQUEST: return "メールアプリを起動します。よろしいですか？\n\n※ご意見・ご要望への返信は行っておりません"
        "。\n※返信を希望される場合は「お問い合わせ」よりご連絡ください。\n※個人情報を入力する行"
        "為はお控えください。";
    case PURCHASE_SHORT_REVERSE_COIN: return "逆転コインが足りないので交換できません。\nキャラ駒を売却することで逆転コインを入手するこ"
        "とができます。";
    // The last value is the whole price with its unit, because no currency follows it in the text.
    // The same holds for the next two.
    case BUY_CARD: return "{0}を{1}体、合計{2}で交換しました。";
    case BUY_EVOITEM: return "{0}を{1}個、合計{2}で交換しました。";
    // Has no count, so the price moves to the second place.
    case BUY_COIN: return "{0}を、合計{1}で交換しました。";
    case PURCHASE_SALE_ERROR: return "セール期間外です。\n画面を更新します。";
    case PURCHASE_SALE_ENTER: return "セールが開催されました。\n画面を更新します。";
    case MISSION_CHANGE: return "このミッションをあきらめて他のミッションにチャレンジしますか？\n\n※1日に1回だけ入替できます。";
    case MISSION_GET_REWARD: return "{0}を獲得しました！";
    // Here the currency is part of the text and the second value is a bare number.
    case PURCHASED_EVENT: return "{0}を、{1}逆転コインで交換しました。";
    case PURCHASED_EVENT_ALREADY_EXCHANGED: return "{0}はすでに交換済みで現在開催中です。";
    case PURCHASED_EVENT_OUT_OF_SCHEDULE: return "{0}は開催期間外です。";
    case GIFT_SEND_CARDBANK_CONFIRM: return "駒バンクに預けるとレベル・スキルLv・コンボスキルLv・プラス値はリセットされます。駒バ"
        "ンクに預けますか?\n\n※駒以外は受取りません";
    case STOCK_DECK_COMMENT_CHANGE: return "コメントを入力してください。\n({0}文字以内)";
    case PURCHASE_SHORT_BATTLE_COIN: return "バトルコインが足りないので交換できません。\nバトルコインはカップ戦などのプレイヤー対戦で"
        "手に入れることができます。";
    case PURCHASE_NOT_REACH_CLASS: return "{0}は{1}以上のクラスでないと交換できません。";
    case SALE_FROM_CARD_BOX: return "{0}を売却してもよろしいですか？";
    case SALE_OVER_A_RANK_NORMAL_CARD: return "A以上の通常駒です。\n売却してもよろしいですか？";
    case PURCHASE_UNINTERRUPTED: return "中断されている購入処理は\n見つかりませんでした。";
    // A lower limit, while the next text states an upper one.
    case SHORT_FAVORITE_SELECTED: return "お気に入り駒は{0}体以上選択してください。";
    case CANT_FAVORITE_FOR_TOO_MANY: return "最大{0}体まで選択できます。";
    // The value is the expected time left. The closing colour tag is split between two literals
    // and becomes whole when they are joined. The tag already has the form that SetMessage
    // produces, so it passes through unchanged.
    case PVP_PENALTY_NOW: return "前回バトルが途中で切断されたため、AIが代わりにバトル中です。対戦終了までバトルはできま"
        "せん。\n\nバトル終了までの予想時間 -\n<color=#b8006a>{0}</colo"
        "r>";
    case PVP_PENALTY_COMPLETE: return "前回バトルが途中で切断されたため、AIが代わりに対戦しました。";
    case EXIST_UNCOMPLETE_BATTLE: return "前回中断したバトルが存在するため、バトルを開始できません。";
    // The same situation without an estimate, and so without a value.
    case PVP_PENALTY_BATTLE_AI: return "前回バトルが途中で切断されたため、AIが代わりにバトル中です。対戦終了までバトルはできません。";
    case BATTLE_COUNT_LIMIT: return "バトル可能回数が上限に達しました。これ以上、バトルはできません。";
    // The text consists of the value alone; the caller supplies the complete wording.
    case HOWTOGET_STAMP: return "{0}";
    // The first value is used twice. With 2 and 5 it says that the stamp is on page 2 and asks
    // whether to remove it there and move it to page 5.
    case CHANGE_STAMP_OTHERPAGE: return "このスタンプは{0}ページ目で使われています。{0}ページ目から削除して{1}ページ目に"
        "移動しますか？";
    case CHANGE_STAMP_SAMEPAGE: return "このスタンプは既にこのページで使われています。順番を変更しますか？";
    case SELECT_AT_ONCE: return "一度に選択できるのは{0}個までです。";
    case CLEAR_TOWER_FLOOR: return "この階層は既にクリアしています。";
    case NEXT_POSSIBLE_STAGE: return "次に挑戦できるのは、第{0}層です。";
    // The value is the time from which drawing is possible again.
    case DREAM_GACHA_LIMITED: return "今日はこれ以上引けません。\n{0}以降、再度引けるようになります。";
    // Takes how many registrations are still free, whereas EVENT_NOTIFICATION_REACH_LIMIT takes
    // the limit and then the current number. With a limit of 10 and 3 in use, this one gets 7.
    case EVENT_NOTIFICATION_REGISTER: return "次にこの駒が入手できるイベント等が開催された時に通知を送ります！\n(あと {0} 体登録"
        "できます)\n\n※駒箱のイベント駒通知・交換から解除できます。";
    case EVENT_NOTIFICATION_REGISTER_WARNING: return "この駒は、現在入手可能です。イベント駒通知を登録しますか？";
    case EVENT_NOTIFICATION_REACH_LIMIT: return "イベント駒通知は{0}体まで登録できます。\n\n現在の登録数:{1} 体\n\n追加するには他"
        "の登録を解除してください。";
    case BATTLE_JOIN_FREE: return "「{0}」に参加しますか？\n\n※バトル開始時間は早まる可能性があります。その際、通知・ダ"
        "イアログなどでお知らせします。(多少のタイムラグがある場合があります。)";
    // The coins come first and the name second, while in BATTLE_JOIN_FREE the name is the first
    // value.
    case BATTLE_JOIN_COIN: return "<color=#b42c16>バトルコイン×{0}</color>を消費して、「{1}」"
        "に参加しますか？\n\n※バトル開始時間は早まる可能性があります。その際、通知・ダイアログな"
        "どでお知らせします。(多少のタイムラグがある場合があります。)\n※開催されなかった場合、"
        "バトルコインはギフトBOXに返却されます。";
    // Year first, then month.
    case INPUT_BIRTH_CONFIRM: return "下記内容で登録してもよろしいですか？\n生年月：{0}年{1}月";
    case OUT_OF_BATTLE_SECHEDULE: return "このイベントは開催期間が終了しています。";
    case INPUT_COUNT_POSESSION_OVER: return "所有数以下の値を入力してください。";
    case TOWER_SKIP: return "階層をスキップしました。";
    case ALREADY_TOWER_SKIP: return "この階層はスキップ済みです。";
    // No noun stands beside the place, so the value has to say what grew and by how much.
    case MISSION_GET_EXPANSION_REWARD: return "{0}増やしました！";
    // Name, number of tickets, and the price with its unit.
    case BUY_GACHA_TICKET: return "{0}を{1}枚、{2}で交換しました。";
    case CANT_CARD_TRADE_FOR_TOO_MANY: return "素材駒は{0}体まで選択できます。";
    case CANT_CARD_TRADE_FOR_PROTECT: return "保護されている駒は素材駒にできません。";
    case CANT_CARD_TRADE_FOR_LEADER_CARD: return "{0}でリーダーとして使用中なので素材駒にできません。";
    case CANT_CARD_TRADE_FOR_FAVORITE_CARD: return "お気に入り駒は素材駒にできません。";
    case CONFIRM_CARD_TRADE: return "選択した駒を、{0}に交換してもよいですか？";
    case COMPLETE_CARD_TRADE: return "{0}を手に入れました。";
    // The article first, then the title that its buyer must have won.
    case PURCHASE_NOT_GET_DECK_MASTER: return "{0}は{1}獲得者でないと交換できません。";
    // Built like SALE_CARD_STATE_CHECK: a remark on its own line, then the question.
    case MATERIAL_CARD_STATE_CHECK: return "{0}\n本当に素材にしますか？";
    case GACHA_BAGUP: return "最大倍率に到達!";
    // The hour of reopening is fixed in the text, so another hour needs another text.
    case UNAVAILABLE_DECK_KIND_DEFAULT: return "ただいまメンテナンス中です。1日0:00再開予定になります。少々お待ちください。";
    case UNAVAILABLE_DECK_KIND_CUP: return "カップ戦専用デッキでバトルは、カップ戦（前哨戦含む）、チャンピオンシップROUND2の期"
        "間のみ開催されます。";
  }
  // clang-format on
  throw std::out_of_range("There is no such alert message.");
}

}  // namespace game::AlertMessage
