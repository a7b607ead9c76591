// What other features ask of the series: royal battles, and the championship's third round.
#pragma once

#include <optional>
#include <string>

#include "standin/call.h"

namespace standin {

// Two who have been matched, under the host's token. Each brings the number of a group of decks.
void MatchForSeries(Call& call, const std::string& token, const std::string& type, std::int64_t guestId, int hostsGroup,
                    int guestsGroup);
std::optional<std::string> OpenSeriesOf(Call& call);  // whose result the caller has not been told
bool IsOfSeries(std::string_view pvpType);
bool IsInSeries(Call& call);  // the caller is in the room of one that goes on
// The one whose result the caller has not been told: it is void if both have left it.
bool EndSeriesIfLeft(Call& call);

// A battle that names a series, with the number it gets unless it has one already; and its end.
std::string BeginGameOfSeries(Call& call, const std::string& battleNo);
void FinishGameOfSeries(Call& call, std::string_view battleNo, std::optional<bool> hasWon);  // nothing: it is void
std::optional<bool> SeriesDecidedNow(Call& call);  // by that game: whether the caller has won

}  // namespace standin
