// The past terms of a mode, of which the player chooses one to look back on.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace game {

struct ReportMenuEntry {
  std::string term;
  bool isRunning;
  bool hasReport = true;  // else it is shown, but cannot be chosen
};

// On the modal layer. It is closed before it answers.
void PresentReportMenu(std::string title, const std::vector<ReportMenuEntry>& terms,
                       std::function<void(std::size_t index)> selected);

}  // namespace game
