/*
 * Wires the object graph of the masters. The factories resolve what they need from the container
 * and pass it on by reference, so the shared instances have to live as long as whatever was built
 * from them. The settings are copied into the factories, and the caller's struct need not outlive
 * the call. Both loaders get the same MasterLoadUseCase, and with it one key, and the same
 * directory.
 */
#include "game/services/data/master_installer.h"

#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/cards/card_bank.h"
#include "game/services/data/master_loader.h"
#include "game/services/data/profile_card_master.h"

namespace game {

void MasterInstaller(Container& container, const MasterSettings& settings) {
  container.BindSingle<MasterRegistries>([](Container&) { return std::make_shared<MasterRegistries>(); });
  container.BindSingle<MasterLoadUseCase>([key = settings.Key](Container& c) {
    return std::make_shared<MasterLoadUseCase>(*c.Resolve<HttpTransport>(), key);
  });
  container.BindSingle<CardMasterLoader>([directory = settings.Directory](Container& c) {
    return std::make_shared<CardMasterLoader>(*c.Resolve<MasterRegistries>(), *c.Resolve<MasterLoadUseCase>(),
                                              directory);
  });
  container.BindSingle<CardGeneratorFacade>([now = settings.Now](Container& c) {
    return std::make_shared<CardGeneratorFacade>(*c.Resolve<MasterRegistries>(), now);
  });
  container.BindSingle<ReferenceMetaCardUseCase>([](Container& c) {
    return std::make_shared<ReferenceMetaCardUseCase>(*c.Resolve<CardGeneratorFacade>(),
                                                      *c.Resolve<MasterRegistries>());
  });
  container.BindSingle<CardReference>(
      [](Container& c) { return std::make_shared<CardReference>(*c.Resolve<ReferenceMetaCardUseCase>()); });
  // Takes the Cards member itself, so it depends on the one MasterRegistries instance that the
  // card loader fills.
  container.BindSingle<CardBankCardConverter>([](Container& c) {
    return std::make_shared<CardBankCardConverter>(*c.Resolve<ReferenceMetaCardUseCase>(),
                                                   c.Resolve<MasterRegistries>()->Cards);
  });
  // Resolves at once, so it must follow the bindings of CardGeneratorFacade and of
  // MasterRegistries, which its factory asks for.
  MetaCardModel::Inject(container.Resolve<CardGeneratorFacade>());

  // The loader moves new tables into this same object, so a reference to it stays good across
  // updates.
  container.BindSingle<ProfileCardRegistries>([](Container&) { return std::make_shared<ProfileCardRegistries>(); });
  container.BindSingle<ProfileCardMasterLoader>([directory = settings.Directory](Container& c) {
    return std::make_shared<ProfileCardMasterLoader>(*c.Resolve<ProfileCardRegistries>(),
                                                     *c.Resolve<MasterLoadUseCase>(), directory);
  });
  container.BindSingle<ProfileCardModelGenerator>([](Container& c) {
    return std::make_shared<ProfileCardModelGenerator>(*c.Resolve<ProfileCardRegistries>(),
                                                       *c.Resolve<ReferenceMetaCardUseCase>());
  });
}

}  // namespace game
