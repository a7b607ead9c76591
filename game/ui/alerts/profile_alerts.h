// The ready-made alerts of friends, the profile, stamps and player tags.
#pragma once

#include "game/ui/alerts/alert.h"
#include "game/ui/alerts/input_alerts.h"

namespace game {

namespace AlertsFactory {

// The callback defaults to nullptr here and in the other Alert declarations of this header, so a
// caller that needs no answer can leave it out. The default belongs to the declaration alone; a
// definition that repeats it does not compile.
Alert& CreateFriendDelete(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateFriendDeleteResult(const std::string& friendName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateFriendApplySuccess(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateFriendApplyMax(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateFriendAgreeMax(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateFriendDisagreeResult(const std::string& friendName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateUsernameConfirm(const std::string& newName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateChangeUsernameSuccess(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateInputUserCommentConfirm(const std::string& newComment, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateChangeUserCommentSuccess(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateHowToGetThisStamp(const std::string& text, const CanvasAlert::Callback& callback = nullptr);
// The target comes before the source. Both are plain ints, so swapped arguments compile silently:
// a change from 2 to 5 is passed as (5, 2).
Alert& CreateChangeStampOtherPage(int to, int from, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateChangeStampSamePage(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantSelectStampForTooMany(int maxNum, const CanvasAlert::Callback& callback = nullptr);
// Two strings of the same type stand side by side, the current tag first and the selected one
// second, and the compiler cannot catch a swap.
Alert& CreateRegisterProfileTagConfirm(const std::string& currentTagName, const std::string& selectTagName,
                                       const CanvasAlert::Callback& callback = nullptr);
Alert& CreateSwapProfileTagsConfirm(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRemoveAllProfileTagsConfirm(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRemoveProfileTagConfirm(const std::string& tagName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateNotProssessionTag(const CanvasAlert::Callback& callback = nullptr);
// Takes only the selected tag's name, where CreateRegisterProfileTagConfirm also needs the current
// one.
Alert& CreateRegisterSelectNumberTagConfirm(const std::string& selectTagName,
                                            const CanvasAlert::Callback& callback = nullptr);

// The input alerts have no default callback, so the caller must pass one, and it is an
// InputAlert::Callback.
InputAlert& CreateInputUsername(const std::string& username, const InputAlert::Callback& callback);
// Unlike CreateInputUsername, this one takes no name from the caller.
InputAlert& CreateInputUsernameAndTerms(const InputAlert::Callback& callback);
InputAlert& CreateInputUserComment(const InputAlert::Callback& callback);

}  // namespace AlertsFactory

}  // namespace game
