/*
 * Keeps each tracked event and reports it as a success at once.
 */
#include "engine/device/attribution.h"

namespace engine {

void DesktopAttribution::TrackEvent(const AttributionEvent& event) {
  events.push_back(event);
  if (settings.onEventSuccess) settings.onEventSuccess(event.token);
}

}  // namespace engine
