// Puts the masters, what keeps them current and what builds cards from them into the program's container.
#pragma once

#include <functional>
#include <string>

#include "engine/run/container.h"
#include "game/base/names.h"

namespace game {

struct MasterSettings {
  std::string Key;              // by which the content server enciphers its masters: 16 characters
  std::string Directory;        // of the program's own copies
  std::function<double()> Now;  // the server's time in Unix milliseconds
};

// Binds, each as one shared instance: MasterRegistries, MasterLoadUseCase, CardMasterLoader, CardGeneratorFacade,
// ReferenceMetaCardUseCase, CardReference and CardBankCardConverter; ProfileCardRegistries, ProfileCardMasterLoader and
// ProfileCardModelGenerator. MetaCardModel gets the generator. The container must also know an HttpTransport.
void MasterInstaller(Container& container, const MasterSettings& settings);

}  // namespace game
