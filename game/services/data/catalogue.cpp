/*
 * Resolves the catalogue of cards and brings it up to the server's time before handing out the
 * reference.
 */
#include "game/services/data/catalogue.h"

#include "engine/run/container.h"
#include "game/services/app/application.h"
#include "game/services/server/api_clock.h"

namespace game {

CardReference& CurrentCatalogue() {
  CardReference& catalogue = *Application::Services().Resolve<CardReference>();
  catalogue.Update(APIClock::Now());
  return catalogue;
}

}  // namespace game
