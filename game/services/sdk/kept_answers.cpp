/*
 * Keeps each answer in a file that is made before the call is sent: the note on the first line,
 * then blanks that the answer will overwrite. SendKept makes the file and passes its name to the
 * call, which ties it to a callback id in KeptAnswerFiles. Keep finds the file by that id and
 * writes the answer into it. TakeKeptAnswers later reads the files that no running call expects,
 * and deletes each after its answer has been dealt with.
 */
#include "game/services/sdk/kept_answers.h"

#include <algorithm>

#include "engine/base/date_time.h"
#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/services/sdk/tembril.h"

namespace game {
namespace {

constexpr std::size_t ROOM = 16 * 1024;  // for an answer

std::string Folder() {
  return DataDirectory() + "/kept_answers";
}

// A line for the note, and one for the answer.
std::string MakeRoom(const JsonNode& note) {
  static unsigned number = 0;
  // The time comes first and the counter second, so the names follow the order of creation and two
  // files of the same moment still differ.
  const std::string file = Folder() + "/" + NumberText(static_cast<std::int64_t>(SystemClock().UnixTime()), 15) + "-" +
                           NumberText(number++, 6);
  WriteFileForGood(file, note.Write(JsonScalars::Typed) + "\n" + std::string(ROOM, ' '));
  return file;
}

// Nobody can tell whose answer it is. It is put aside, for whoever can look into the platform's books.
JsonNode ReadNote(std::string_view line, const std::string& file) {
  try {
    return JsonNode::Parse(line);
  } catch (const JsonError&) {
    const std::string aside = Folder() + "/damaged";
    MakeDirectory(aside);
    // The part from the last slash on is kept: ".../kept_answers/x" becomes
    // ".../kept_answers/damaged/x". The rethrow below makes TakeKeptAnswers skip both `take` and
    // its deletion.
    MoveFile(file, aside + file.substr(file.rfind('/')));
    throw;
  }
}

// Missing: it never came. What cannot be read is an answer all the same, without members, for the SDK gives it once.
JsonNode ReadAnswer(std::string_view line) {
  // Only the blanks of MakeRoom are there. The missing node makes TakeKeptAnswers delete the file
  // without calling `take`.
  if (IsBlank(line)) return {};
  try {
    return JsonNode::Parse(line);
  } catch (const JsonError& error) {
    CrashReportHelper::LogException(error);
    return JsonNode::Object();
  }
}

}  // namespace

Task<> SendKept(TembrilCall call, JsonNode note) {
  const std::string file = MakeRoom(note);
  CompletionSource<> source;
  // The text is ignored here, because Keep has dealt with it before this callback runs; it reaches
  // the program through TakeKeptAnswers.
  call.Send([source](const std::string&) { source.SetResult(); },
            [source, file](const TembrilError& error) {
              TembrilSystem::KeptAnswers().Forget(file);
              DeleteFile(file);
              source.SetError(std::make_exception_ptr(TembrilException(error)));
            },
            file);
  co_await source.GetTask();
}

void TakeKeptAnswers(const std::function<void(const JsonNode& note, const JsonNode& answer)>& take) {
  KeptAnswerFiles& kept = TembrilSystem::KeptAnswers();
  for (const std::string& file : ListFiles(Folder())) {
    // A call of this run is still waiting to fill this file. Files of earlier runs are not
    // expected by anyone and go on.
    if (kept.Expects(file)) continue;
    try {
      const std::string text = ReadFile(file);
      // For "{}\n" and blanks, end is 2 and the answer starts at 3. Without a newline end is the
      // last index, so the answer is empty. For an empty file size() - 1 wraps around and end + 1
      // is 0, which keeps substr within range.
      const std::size_t end = std::min(text.find('\n'), text.size() - 1);
      const std::string unwritten = kept.Unwritten(file);
      if (const JsonNode answer = ReadAnswer(unwritten.empty() ? std::string_view(text).substr(end + 1) : unwritten))
        take(ReadNote(std::string_view(text).substr(0, end), file), answer);
      // Comes after `take`, so an exception leaves the file for the next time. If the program ends
      // between the two, the same answer is handed over again in a later run.
      DeleteFile(file);
      kept.Forget(file);
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
  }
}

void KeptAnswerFiles::Expect(int callbackId, const std::string& file) {
  std::lock_guard guard(lock_);
  files_[callbackId] = file;
}

void KeptAnswerFiles::Keep(std::string_view message) {
  // "7:{...}" is the answer for callback id 7. A message without a colon, or with an id that no
  // file waits for, is dropped below.
  const std::size_t colon = message.find(':');
  const std::optional<int> callbackId = TryReadNumber<int>(message.substr(0, colon));
  std::lock_guard guard(lock_);
  const auto found = callbackId ? files_.find(*callbackId) : files_.end();
  if (found == files_.end() || colon == message.npos) return;
  try {
    Overwrite(found->second, ReadFile(found->second).find('\n') + 1, message.substr(colon + 1));
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
    // This copy lasts only as long as the run; TakeKeptAnswers prefers it to what the file holds.
    unwritten_[found->second] = message.substr(colon + 1);
  }
  // Erased last and under the same lock: once Expects says no, the answer is already in the file
  // or in unwritten_.
  files_.erase(found);
}

void KeptAnswerFiles::Forget(const std::string& file) {
  std::lock_guard guard(lock_);
  std::erase_if(files_, [&](const auto& entry) { return entry.second == file; });
  unwritten_.erase(file);
}

bool KeptAnswerFiles::Expects(const std::string& file) const {
  std::lock_guard guard(lock_);
  return std::ranges::any_of(files_, [&](const auto& entry) { return entry.second == file; });
}

std::string KeptAnswerFiles::Unwritten(const std::string& file) const {
  std::lock_guard guard(lock_);
  const auto found = unwritten_.find(file);
  return found == unwritten_.end() ? "" : found->second;
}

}  // namespace game
