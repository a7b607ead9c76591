#include "game/ui/frame/screen_table.h"

#include <cxxabi.h>

#include <cstdlib>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/run/loop_state.h"
#include "game/services/app/application_lock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/screen_census.h"

namespace game {
namespace {

struct Table {
  std::map<Content, std::function<Screens::Made(DisplayObjectContainer&)>> byContent;
  std::map<std::type_index, Screens::Entry> byArguments;
  std::map<TabContent, Screens::TabMaker> tabs;
  std::map<std::type_index, std::function<void(const void*)>> flows;
  std::map<std::string, int> census;
};

template <class Key, class Function>
Function Find(const std::map<Key, Function>& entries, const Key& key) {
  const auto found = entries.find(key);
  return found == entries.end() ? nullptr : found->second;
}

std::string NameOfType(std::type_index type) {
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                         &std::free);
  return name ? name.get() : type.name();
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

void Screens::Refuse(std::string_view where, std::function<void()> closed) {
  ApplicationLock::Unlock();
  Alert::Create("エラー", "指定の画面には移動できません\n" + std::string(where),
                [closed = std::move(closed)](auto&&...) {
                  if (closed) closed();
                });
}

void Screens::Refuse(Content content, std::function<void()> closed) {
  Refuse(EnumName(content), std::move(closed));
}

void Screens::Register(Content content, std::function<Made(DisplayObjectContainer&)> make) {
  LoopState<Table>().byContent[content] = Counted(std::string(EnumName(content)), std::move(make));
}

bool Screens::Exists(Content content) {
  return Find(LoopState<Table>().byContent, content) != nullptr;
}

Screens::Made Screens::Make(DisplayObjectContainer& container, Content content) {
  if (const auto make = Find(LoopState<Table>().byContent, content)) return make(container);
  Refuse(content);
  return nullptr;
}

void Screens::SetEntry(std::type_index arguments, Entry entry) {
  LoopState<Table>().byArguments[arguments] = Counted(NameOfType(arguments), std::move(entry));
}

Screens::Entry Screens::FindEntry(std::type_index arguments) {
  return Find(LoopState<Table>().byArguments, arguments);
}

void Screens::RegisterTab(TabContent tab, TabMaker make) {
  LoopState<Table>().tabs[tab] = std::move(make);
}

Screens::TabMaker Screens::FindTab(TabContent tab) {
  return Find(LoopState<Table>().tabs, tab);
}

std::map<std::string, int> Screens::Census() {
  return LoopState<Table>().census;
}

void Flows::SetEntry(std::type_index arguments, std::function<void(const void*)> start) {
  LoopState<Table>().flows[arguments] = std::move(start);
}

bool Flows::Exists(std::type_index arguments) {
  return LoopState<Table>().flows.contains(arguments);
}

void Flows::StartEntry(std::type_index type, const void* arguments) {
  const auto start = Find(LoopState<Table>().flows, type);
  if (!start) throw std::logic_error("The table of screens has no flow " + NameOfType(type));
  start(arguments);
}

}  // namespace game
