#include "game/services/data/master_loader.h"

#include "engine/base/text.h"
#include "engine/run/workers.h"
#include "game/base/loggers.h"

namespace game {
namespace {

constexpr std::string_view kFile = "file://";
constexpr std::string_view kMasterName = "c_fedacd6c06d27884ef6da22.dat";
constexpr std::string_view kPathName = "p_fedacd4efc8627806d6da22.dat";

constexpr float kDownloadSeconds = 100;
constexpr float kPathFileSeconds = 30;

using TitleHangTracker::Track;

void TrackError(std::string_view format, const std::exception& error, const std::string& path) {
  Track(Format(format, {error.what(), path}));
}

}  // namespace

Task<> MasterLoadUseCase::Load(std::string path, void* record, const ValueType& type, float timeoutSeconds) {
  Track("Will MasterLoadUseCase.LoadAsync: " + path);
  try {
    CancellationSource timeout;
    timeout.CancelAfter(timeoutSeconds);
    HttpRequest request;
    request.url = path;
    request.allowFile = path.starts_with(kFile);
    const std::shared_ptr<HttpCall> call = http_.Send(std::move(request));
    Task<> answer = WaitFor(call, timeout.Token());
    co_await answer;
    Track(Format("Did request.SendWebRequest(): {0}", {call->HasError() ? "True" : "False"}));
    if (call->HasError()) throw std::runtime_error(call->Error());

    Track("Will AESUtils.ToDecodeMessagePack");
    const std::string bytes = AESUtils::ToDecodeMessagePack(call->Body(), key_);
    Track("Did AESUtils.ToDecodeMessagePack");
    ReadMessagePack(BytesOf(bytes), record, type);
    Track("Did MasterLoadUseCase.LoadAsync: " + path);
  } catch (const MessagePackError& error) {
    TrackError("Did MessagePackSerializationException: {0}\n{1}", error, path);
    throw;
  } catch (const Cancelled& error) {
    TrackError("Did request.SendWebRequest() timeout : {0}\n{1}", error, path);
    throw std::runtime_error("The master did not arrive in time: " + path);  // Cancelled would end all quietly
  } catch (const std::exception& error) {
    TrackError("Did Exception: {0}\n{1}", error, path);
    DumpLocalCardMasterPathFile(path);
    throw;
  }
}

// For those players whose start is being tracked: what their file of the address holds.
void MasterLoadUseCase::DumpLocalCardMasterPathFile(const std::string& path) const {
  if (!TitleHangTracker::IsTrackable() || path.find(kPathName) == std::string::npos) return;
  try {
    const std::string file = path.substr(path.rfind(kFile) + kFile.size());
    Track("Will read file: " + file);
    Track(Format("file exists? {0}", {FileExists(file) ? "True" : "False"}));
    Track("Did read file: " + file + " \n " + DecodeMaster<MasterPath>(ReadFile(file), key_).Path);
  } catch (const std::exception& error) {
    TrackError("Did read file Exception: {0}\n{1}", error, path);
  }
}

void MasterLoadUseCase::Write(const std::string& file, const std::string& savePath) {
  Track("Will MasterLoadUseCase.Save: " + savePath);
  WriteFile(savePath, file);
  Track("Did MasterLoadUseCase.Save: " + savePath);
}

CardMasterLoader::CardMasterLoader(MasterRegistries& registries, MasterLoadUseCase& files, const std::string& directory)
    : registries_(registries),
      files_(files),
      localCardMasterFile_(JoinPath(directory, kMasterName)),
      localCardMasterPathFile_(JoinPath(directory, kPathName)) {}

Task<> CardMasterLoader::UpdateMasters(std::string path) {
  Task<> update = UpdateAfter(std::move(lastUpdate_), std::move(path));
  lastUpdate_ = update.Operation();
  return update;
}

Task<> CardMasterLoader::UpdateAfter(std::shared_ptr<TaskState> earlier, std::string path) {
  if (earlier && !earlier->IsDone()) {
    Task<size_t> end = WhenAny(std::vector<std::shared_ptr<TaskState>>(1, earlier));
    co_await end;
  }
  earlier.reset();
  const int deletions = deletions_;
  Task<> update = BringIn(std::move(path));
  co_await update;
  if (deletions != deletions_) Delete();  // it came in between and holds for this master, too
}

Task<> CardMasterLoader::BringIn(std::string path) {
  if (!masterPath_) {
    MasterPath stored;
    Task<> load = files_.LoadAsync(std::string(kFile) + localCardMasterPathFile_, stored, kPathFileSeconds);
    try {
      co_await load;
    } catch (const std::exception&) {
      stored.Path.clear();  // no usable copy: the master is downloaded
    }
    masterPath_ = std::move(stored);
  }

  if (masterPath_->Path == path) {
    if (isInitialized_) co_return;
    Task<> read = Update(std::string(kFile) + localCardMasterFile_, false);
    try {
      co_await read;
      isInitialized_ = true;
      co_return;
    } catch (const std::exception&) {
      // The copy is damaged or gone: a download replaces it.
    }
  }

  // Until the download has succeeded there is no master that the next call could take for this one.
  masterPath_.reset();
  isInitialized_ = false;
  Task<> download = Update(path, true);
  co_await download;
  masterPath_ = MasterPath{path};
  isInitialized_ = true;
}

Task<> CardMasterLoader::Update(std::string path, bool persist) {
  MasterRows rows;
  Task<> load = files_.LoadAsync(path, rows, kDownloadSeconds);
  co_await load;
  auto fill = [this, path, persist, rows = std::move(rows)] {
    game::UpdateMasters(registries_, rows);
    if (!persist) return;
    DeleteFile(localCardMasterPathFile_);  // an address never stands beside another address's master
    files_.Save(rows, localCardMasterFile_);
    files_.Save(MasterPath{path}, localCardMasterPathFile_);
  };
  Task<> filled = GameWorkers().Compute(std::move(fill));
  co_await filled;
}

void CardMasterLoader::Delete() {
  ++deletions_;
  masterPath_.reset();
  isInitialized_ = false;
  try {
    DeleteFile(localCardMasterPathFile_);
  } catch (const FileError&) {
    // It names a master that may be used again; the next download replaces it.
  }
}

}  // namespace game
