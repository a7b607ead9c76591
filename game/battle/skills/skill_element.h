// What the conditions and value methods of skills have in common. They are made by name from the parameters of a
// definition (skill_factory.h), never change, and serve all skills of the definition and all threads: what changes is
// an argument.
#pragma once

#include <string_view>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

class SkillElement {
 public:
  virtual ~SkillElement() = default;
  SkillElement& operator=(const SkillElement&) = delete;

  std::string_view Name() const { return name_; }   // as texts of definitions write it
  const JsonNode& Param() const { return param_; }  // what it was made from

 protected:
  SkillElement() = default;
  SkillElement(const SkillElement&) = default;
  explicit SkillElement(std::string_view name) : name_(name) {}

 private:
  friend class SkillElementMaker;

  std::string_view name_;
  JsonNode param_;
};

}  // namespace game
