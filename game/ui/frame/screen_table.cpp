#include "game/ui/frame/screen_table.h"

#include <cxxabi.h>

#include <cstdlib>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/run/loop_state.h"
#include "game/definitions/app/screens.h"
#include "game/services/app/application_lock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/screen_census.h"

namespace game {
namespace {

struct Table {
  std::map<Content::Name, std::function<Screens::Made(DisplayObjectContainer&)>> byContent;
  std::map<std::type_index, Screens::Entry> byArguments;
  std::map<TabContent, Screens::TabMaker> tabs;
  std::map<std::type_index, std::function<void(const void*)>> flows;
  std::map<std::string, int> census;
};

std::string NameOfType(std::type_index type) {
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                         &std::free);
  return name ? name.get() : type.name();
}

template <class Entry>
const Entry& Find(const std::map<std::type_index, Entry>& entries, std::type_index type) {
  const auto found = entries.find(type);
  if (found == entries.end()) throw std::logic_error("The table of screens lacks " + NameOfType(type));
  return found->second;
}

template <class Maker>
Maker Counted(std::string name, Maker make) {
  LoopState<Table>().census.emplace(name, 0);
  return [name = std::move(name), make = std::move(make)](auto&&... arguments) {
    ++LoopState<Table>().census[name];
    return make(arguments...);
  };
}

}  // namespace

void Screens::Refuse(std::string_view where) {
  ApplicationLock::Unlock();
  Alert::Create("エラー", "指定の画面には移動できません\n" + std::string(where));
}

void Screens::Register(Content::Name content, std::function<Made(DisplayObjectContainer&)> make) {
  LoopState<Table>().byContent[content] = Counted(std::string(EnumName(content)), std::move(make));
}

Screens::Made Screens::Make(DisplayObjectContainer& container, Content::Name content) {
  const auto& makers = LoopState<Table>().byContent;
  if (const auto found = makers.find(content); found != makers.end()) return found->second(container);
  Refuse(EnumName(content));
  return nullptr;
}

void Screens::SetEntry(std::type_index arguments, Entry entry) {
  LoopState<Table>().byArguments[arguments] = Counted(NameOfType(arguments), std::move(entry));
}

const Screens::Entry& Screens::EntryOf(std::type_index arguments) {
  return Find(LoopState<Table>().byArguments, arguments);
}

void Screens::RegisterTab(TabContent tab, TabMaker make) {
  LoopState<Table>().tabs[tab] = std::move(make);
}

const Screens::TabMaker& Screens::TabOf(TabContent tab) {
  return LoopState<Table>().tabs.at(tab);
}

std::map<std::string, int> Screens::Census() {
  return LoopState<Table>().census;
}

void Flows::SetEntry(std::type_index arguments, std::function<void(const void*)> start) {
  LoopState<Table>().flows[arguments] = std::move(start);
}

void Flows::StartEntry(std::type_index type, const void* arguments) {
  Find(LoopState<Table>().flows, type)(arguments);
}

}  // namespace game
