// The table of screens, through which features open each other without knowing each other.
//
// A screen that needs nothing but its container is listed under its Content. One that takes arguments is listed under
// the type of a small struct, which lies in a header below the features:
//
//   struct CardDetailScreen { std::string uqId; };
//   Screens::Register<CardDetailScreen>(Screens::Maker<CardDetail, CardDetailScreen>);  // in the feature's own list
//   Push(Screens::Make(Container(), CardDetailScreen{uqId}));                           // anywhere
//
// Flows are what one feature does for another without being one screen, such as the login bonus. game/start fills the
// table.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <typeindex>

#include "game/definitions/app/screens.h"
#include "game/services/app/tab_content.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class AppNavigationController;
class AppViewController;
class MainTabBarController;

namespace Screens {

using Made = std::shared_ptr<AppViewController>;

// Ends the lock and tells the player that he cannot go there: servers send links.
void Refuse(std::string_view where);

// --- By content. Registering again replaces an entry.

void Register(Content::Name content, std::function<Made(DisplayObjectContainer&)> make);
Made Make(DisplayObjectContainer& container, Content::Name content);  // null, after Refuse, when there is none

template <class Screen, class... Arguments>
Made Maker(DisplayObjectContainer& container, const Arguments&... arguments) {
  return std::make_shared<Screen>(container, arguments...);
}

// --- By arguments

using Entry = std::function<Made(DisplayObjectContainer*, const void* arguments)>;
void SetEntry(std::type_index arguments, Entry entry);
const Entry& EntryOf(std::type_index arguments);  // a missing one raises std::logic_error

template <class Arguments>
void Register(std::function<Made(DisplayObjectContainer&, const Arguments&)> make) {
  SetEntry(typeid(Arguments), [make = std::move(make)](DisplayObjectContainer* container, const void* arguments) {
    return make(*container, *static_cast<const Arguments*>(arguments));
  });
}

template <class Arguments>
Made Make(DisplayObjectContainer& container, const Arguments& arguments) {
  return EntryOf(typeid(Arguments))(&container, &arguments);
}

// --- The stacks of the tabs

using TabMaker = std::function<std::shared_ptr<AppNavigationController>(MainTabBarController&)>;
void RegisterTab(TabContent tab, TabMaker make);
const TabMaker& TabOf(TabContent tab);

}  // namespace Screens

namespace Flows {

void SetEntry(std::type_index arguments, std::function<void(const void* arguments)> start);

template <class Arguments>
void Register(std::function<void(const Arguments&)> start) {
  SetEntry(typeid(Arguments),
           [start = std::move(start)](const void* arguments) { start(*static_cast<const Arguments*>(arguments)); });
}

void StartEntry(std::type_index type, const void* arguments);

// A missing one raises std::logic_error.
template <class Arguments>
void Start(const Arguments& arguments) {
  StartEntry(typeid(Arguments), &arguments);
}

}  // namespace Flows
}  // namespace game
