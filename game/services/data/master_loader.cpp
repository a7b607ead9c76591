/*
 * Fetches enciphered masters, decodes them into the registries and keeps a copy of each on the
 * device. UpdateMasters queues behind the previous call, then BringIn compares the wanted address
 * with the stored one and does nothing, reads the copy or downloads. The last two go through the
 * virtual Update, whose override picks the record type and how the registries are filled, and back
 * into the shared Load. Decoded rows are handed to a worker, which fills the tables and, after a
 * download, writes the files.
 */
#include "game/services/data/master_loader.h"

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/run/workers.h"
#include "game/base/loggers.h"
#include "game/services/data/profile_card_master.h"

namespace game {
namespace {

constexpr std::string_view FILE = "file://";
constexpr std::string_view MASTER_NAME = "c_fedacd6c06d27884ef6da22.dat";
// Also the mark by which DumpLocalCardMasterPathFile knows this file, so a failed load of another
// file is not dumped.
constexpr std::string_view PATH_NAME = "p_fedacd4efc8627806d6da22.dat";

// Holds for reading the stored master as well, because ReadStored takes the same way through
// Update and Load.
constexpr float DOWNLOAD_SECONDS = 100;
constexpr float PATH_FILE_SECONDS = 30;

using TitleHangTracker::Track;

std::string DigestOf(const std::string& file) {
  return ToHex(Sha256(ReadFile(file)));
}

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
    request.allowFile = path.starts_with(FILE);
    const std::shared_ptr<HttpCall> call = http_.Send(std::move(request));
    co_await WithToken(call, timeout.Token());
    Track(Format("Did request.SendWebRequest(): {0}", {call->HasError() ? "True" : "False"}));
    if (call->HasError()) throw std::runtime_error(call->Error());

    Track("Will AESUtils.ToDecodeMessagePack");
    const std::string bytes = AESUtils::ToDecodeMessagePack(call->Body(), key_);
    Track("Did AESUtils.ToDecodeMessagePack");
    ReadMessagePack(BytesOf(bytes), record, type);
    Track("Did MasterLoadUseCase.LoadAsync: " + path);
  } catch (const MessagePackError& error) {
    // This handler and the next must stand before the one for std::exception, which would
    // otherwise take their errors, too.
    TrackError("Did MessagePackSerializationException: {0}\n{1}", error, path);
    throw;
  } catch (const Cancelled& error) {
    TrackError("Did request.SendWebRequest() timeout : {0}\n{1}", error, path);
    throw std::runtime_error("The master did not arrive in time: " + path);  // Cancelled would end all quietly
  } catch (const std::exception& error) {
    TrackError("Did Exception: {0}\n{1}", error, path);
    // Reached by a failed request or a failed decipherment, but not by a timeout or a record of
    // the wrong form.
    DumpLocalCardMasterPathFile(path);
    throw;
  }
}

// For those players whose start is being tracked: what their file of the address holds.
void MasterLoadUseCase::DumpLocalCardMasterPathFile(const std::string& path) const {
  if (!TitleHangTracker::IsTrackable() || path.find(PATH_NAME) == std::string::npos) return;
  try {
    const std::string file = path.substr(path.rfind(FILE) + FILE.size());
    Track("Will read file: " + file);
    Track(Format("file exists? {0}", {FileExists(file) ? "True" : "False"}));
    Track("Did read file: " + file + " \n " + DecodeMaster<MasterPath>(ReadFile(file), key_).Path);
  } catch (const std::exception& error) {
    // Ends here, so that the rethrow in Load still passes on the error that led to the dump.
    TrackError("Did read file Exception: {0}\n{1}", error, path);
  }
}

void MasterLoadUseCase::Write(const std::string& file, const std::string& savePath) {
  Track("Will MasterLoadUseCase.Save: " + savePath);
  WriteFile(savePath, file);
  Track("Did MasterLoadUseCase.Save: " + savePath);
}

MasterLoader::MasterLoader(MasterLoadUseCase& files, std::string masterFile, std::string pathFile)
    : files_(files), masterFile_(std::move(masterFile)), pathFile_(std::move(pathFile)) {}

// Each call waits for the one before it: of A, B and C, B holds the state of A, and C that of B.
// The old state must be moved out before the new one is stored, or a call could wait for itself.
Task<> MasterLoader::UpdateMasters(std::string path) {
  Task<> update = UpdateAfter(std::move(lastUpdate_), std::move(path));
  lastUpdate_ = update.Operation();
  return update;
}

Task<> MasterLoader::UpdateAfter(std::shared_ptr<TaskState> earlier, std::string path) {
  if (earlier && !earlier->IsDone()) {
    co_await WhenAny(std::vector<std::shared_ptr<TaskState>>(1, earlier));
  }
  earlier.reset();
  // Taken after the wait, so that only a Delete during this update counts. If the count is 2 here
  // and 3 after BringIn, the address that BringIn has just stored is dropped again and the next
  // call downloads.
  const int deletions = deletions_;
  co_await BringIn(std::move(path));
  if (deletions != deletions_) Delete();  // it came in between and holds for this master, too
}

Task<> MasterLoader::BringIn(std::string path) {
  if (!masterPath_) {
    MasterPath stored;
    Task<> load = files_.LoadAsync(std::string(FILE) + pathFile_, stored, PATH_FILE_SECONDS);
    try {
      co_await load;
    } catch (const std::exception&) {
      stored.Path.clear();  // no usable copy: the master is downloaded
    }
    // Set even without a usable file: its empty Path then differs from the wanted address and
    // leads to the download below.
    masterPath_ = std::move(stored);
  }

  if (masterPath_->Path == path) {
    if (isInitialized_) co_return;
    Task<> read = ReadStored(masterPath_->Digest);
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
  co_await Update(path, true);
  // The digest stays empty in memory and is not missed. It is needed only while isInitialized_ is
  // false, and wherever that is reset, masterPath_ is reset with it and comes back from the file,
  // digest included.
  masterPath_ = MasterPath{path};
  isInitialized_ = true;
}

Task<> MasterLoader::ReadStored(std::string digest) {
  Task<bool> checking = GameWorkers().Compute([=, file = masterFile_] { return DigestOf(file) == digest; });
  const bool isSound = co_await checking;
  if (!isSound) throw CryptError("The stored master is damaged.");
  co_await Update(std::string(FILE) + masterFile_, false);
}

template <class Record, class Fill>
Task<> MasterLoader::Load(std::string path, bool persist, Fill fill) {
  Record rows;
  co_await files_.LoadAsync(path, rows, DOWNLOAD_SECONDS);
  auto work = [this, path, persist, fill, rows = std::move(rows)] {
    fill(rows);
    if (!persist) return;
    // The order matters if the work is cut short: without an address file the next start
    // downloads. The address goes last because its digest is computed from the master file as just
    // written.
    DeleteFile(pathFile_);  // an address never stands beside another address's master
    files_.Save(rows, masterFile_);
    files_.Save(MasterPath{path, DigestOf(masterFile_)}, pathFile_);
  };
  co_await GameWorkers().Compute(std::move(work));
}

void MasterLoader::Delete() {
  ++deletions_;
  masterPath_.reset();
  isInitialized_ = false;
  try {
    DeleteFile(pathFile_);
  } catch (const FileError&) {
    // It names a master that may be used again; the next download replaces it.
  }
}

CardMasterLoader::CardMasterLoader(MasterRegistries& registries, MasterLoadUseCase& files, const std::string& directory)
    : MasterLoader(files, JoinPath(directory, MASTER_NAME), JoinPath(directory, PATH_NAME)), registries_(registries) {}

Task<> CardMasterLoader::Update(std::string path, bool persist) {
  // The qualifier is needed, as the inherited member UpdateMasters would hide the free function.
  // The worker writes straight into the registries.
  return Load<MasterRows>(std::move(path), persist,
                          [this](const MasterRows& rows) { game::UpdateMasters(registries_, rows); });
}

ProfileCardMasterLoader::ProfileCardMasterLoader(ProfileCardRegistries& registries, MasterLoadUseCase& files,
                                                 const std::string& directory)
    : MasterLoader(files, JoinPath(directory, "c_uaypfy4gvkUiyso6phlB6xy.dat"),
                   JoinPath(directory, "p_uaypfy4gvkUiyso6phlB6xy.dat")),
      registries_(registries) {}

Task<> ProfileCardMasterLoader::Update(std::string path, bool persist) {
  // The tables are made aside and put in place by the main thread, so that a screen never sees half of one.
  auto tables = std::make_shared<ProfileCardRegistries>();
  // The lambda shares ownership of the tables, so they last as long as the worker's job does.
  const auto fill = [tables](const ProfileCardMaster& master) {
    tables->Skins.UpdateMaster(master.ProfileCardItems);
    tables->Charas.UpdateMaster(master.ProfileCardCharas);
  };
  co_await Load<ProfileCardMaster>(std::move(path), persist, fill);
  // Reached only when Load has succeeded; after a failure the former tables stay in place.
  registries_ = std::move(*tables);
}

}  // namespace game
