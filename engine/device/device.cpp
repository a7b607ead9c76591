/*
 * Stands in for a phone's system calls on a desk computer. Requests pass through Note, which keeps
 * them in done, and reach the real clipboard or browser only if reachesOut_ is set. Storage and
 * permissions are answered from fields that can be chosen beforehand.
 */
#include "engine/device/device.h"

#include <SDL_clipboard.h>
#include <SDL_error.h>
#include <SDL_misc.h>

#include <algorithm>
#include <filesystem>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/run/workers.h"

namespace engine {

// Only the log is cut: "open page?id=5" is logged as "open page", while done keeps it whole.
void DesktopDevice::Note(std::string what) {
  LogInfo("device: " + what.substr(0, what.find('?')));  // a query may hold what is nobody's business
  done.push_back(std::move(what));
}

void DesktopDevice::CopyToClipboard(const std::string& text) {
  Note("copy " + text);
  if (reachesOut_ && SDL_SetClipboardText(text.c_str()) < 0) LogWarning(std::string("No clipboard: ") + SDL_GetError());
}

void DesktopDevice::OpenUrl(const std::string& url) {
  Note("open " + url);
  if (browser && browser(url)) return;
  // Addresses come from servers too, and the desktop would run whatever a "file:" names.
  const bool isHarmless = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
  if (reachesOut_ && isHarmless && SDL_OpenURL(url.c_str()) < 0)
    LogWarning(std::string("No browser: ") + SDL_GetError());
}

bool DesktopDevice::Share(const std::string& text, const std::string& url, const std::string& picturePath) {
  Note("share " + text + " " + url + " " + picturePath);
  // This leaves two entries in done, "share ..." and then "copy ...". The picture appears only in
  // the first.
  CopyToClipboard(url.empty() ? text : text + "\n" + url);
  return false;
}

bool DesktopDevice::HasFreeStorage(int megabytes) const {
  if (freeMegabytes >= 0) return freeMegabytes >= megabytes;
  std::error_code error;
  const auto space = std::filesystem::space(DataDirectory(), error);
  // If the space cannot be read, the answer is yes. The shift turns megabytes into bytes: 100
  // becomes 104857600.
  return error || space.available >= static_cast<uintmax_t>(megabytes) << 20;
}

Task<std::vector<bool>> DesktopDevice::RequestPermissions(std::vector<std::string> names) {
  // The task works on copies of both lists, so later changes to refusedPermissions do not alter
  // its answers, which follow the order of names.
  return GameWorkers().Compute([names = std::move(names), refused = refusedPermissions] {
    std::vector<bool> answers;
    for (const std::string& name : names) {
      answers.push_back(std::find(refused.begin(), refused.end(), name) == refused.end());
    }
    return answers;
  });
}

}  // namespace engine
