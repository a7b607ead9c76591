#include "engine/canvas/canvas_templates.h"

#include <map>

#include "engine/base/log.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/bindings.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/motions.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/scene_template.h"
#include "engine/draw/templates.h"

namespace engine::CanvasTemplates {
namespace {

std::map<std::string, ObjectRef, std::less<>>& Known() {
  static std::map<std::string, ObjectRef, std::less<>> known;
  return known;
}

std::map<std::string, ComponentMaker, std::less<>>& Makers() {
  static std::map<std::string, ComponentMaker, std::less<>> makers;
  return makers;
}

class Reader : DescriptionReader {
 public:
  Reader(std::string_view source, std::string_view description, const SpriteFinder& sprites)
      : DescriptionReader(source, description), sprites_(sprites) {}
  ~Reader() {
    for (SceneObject* made : templates_) made->DestroyNow();
  }

  // The templates are the caller's.
  std::vector<SceneObject*> Read() {
    for (size_t i = 0; i < lines_.size();) {
      Begin(lines_[i]);
      const std::string& kind = Word("a template or an animator");
      if (kind == "template") {
        SceneObject& root = SceneObject::CreateTemplate(Word("the template's name"));
        templates_.push_back(&root);
        RectOf(root).sizeDelta = ReadSize();
        i = ReadInside(root, i);
      } else if (kind == "animator") {
        i = ReadAnimator(i);
      } else {
        Fail("A description holds templates and animators, no \"" + kind + "\"");
      }
    }
    for (const auto& [name, text] : animators_) Animator::RegisterController(name, text);
    for (const auto& [animator, name] : animated_) animator->SetController(name);  // which may be described below it
    return std::exchange(templates_, {});
  }

 private:
  Vector2 ReadSize() {
    const float width = Number("the width"), height = Number("the height");
    return {width, height};
  }

  size_t ReadAnimator(size_t place) {
    const std::string name = Word("the animator's name");
    std::string text;
    size_t i = place + 1;
    for (; i < lines_.size() && lines_[i].depth > 0; ++i) {
      for (const std::string& word : lines_[i].words) text += word + " ";
      text += "\n";
    }
    try {
      Animator::CheckController(text);
    } catch (const std::exception& error) {
      Fail(name + ": " + error.what());
    }
    animators_[name] = text;
    return i;
  }

  size_t ReadInside(SceneObject& object, size_t place) {
    const int depth = lines_[place].depth + 1;
    size_t i = place + 1;
    while (i < lines_.size() && lines_[i].depth >= depth) {
      Begin(lines_[i]);
      if (lines_[i].depth > depth) Fail("Only templates and nodes have anything inside");
      const std::string& kind = Word("a word");
      if (kind == "node") {
        i = ReadNode(object, i);
      } else {
        ReadPart(object, kind);
        if (HasWord()) Fail("\"" + Word("") + "\" is too much here");
        ++i;
      }
    }
    return i;
  }

  size_t ReadNode(SceneObject& parent, size_t place) {
    CanvasRect& rect = AddRect(parent, Word("the node's name"));
    Vector2 position;
    if (HasWord() && at_->words[word_] == "fill") {
      Word("");
      const float left = Number("the left border"), top = Number("the upper border"),
                  right = Number("the right border"), bottom = Number("the lower border");
      rect.Fill(left, bottom, right, top);
    } else {
      rect.sizeDelta = ReadSize();
    }
    while (HasWord()) {
      const std::string& option = Word("an option");
      if (option == "at") {
        position = ReadSize();
        rect.SetAnchoredPosition({position.x, position.y, 0});
      } else if (option == "from") {
        rect.anchorMin = rect.anchorMax = rect.pivot = ReadSize();
        rect.SetAnchoredPosition({position.x, position.y, 0});
      } else if (option == "hidden") {
        rect.Object().SetActive(false);
      } else if (option == "turned") {
        rect.GetTransform().SetLocalEuler({0, 0, Number("the angle")});
      } else if (option == "like") {
        for (SceneObject* inside : NodeAbove(parent, Word("the path of a node")).Children())
          inside->Clone(&rect.Object());
      } else if (option == "free") {
        rect.Object().AddComponent<LayoutElement>().ignoresLayout = true;
      } else {
        Fail("A node has no \"" + option + "\"");
      }
    }
    return ReadInside(rect.Object(), place);
  }

  void ReadPart(SceneObject& object, const std::string& kind) {
    UIContainer& slots = object.GetOrAddComponent<UIContainer>();
    if (kind == "image") return ReadImage(object);
    if (kind == "text") return ReadText(object);
    if (kind == "row" || kind == "column") {
      ReadGroup(object.AddComponent<LayoutGroup>(), kind == "row");
    } else if (kind == "fits") {
      auto& fitter = object.AddComponent<ContentSizeFitter>();
      if (HasWord()) {
        fitter.fitsWidth = true;
        fitter.mostWidth = Number("the greatest width");
      }
    } else if (kind == "scrolls") {
      slots.objects.emplace_back(&AddScrollRect(object).content->Object());
    } else if (kind == "button") {
      object.AddComponent<Button>().face = object.GetComponent<CanvasElement>();
    } else if (kind == "group") {
      object.AddComponent<CanvasGroup>();
    } else if (kind == "animated") {
      animated_.emplace_back(&object.AddComponent<Animator>(), Word("the animator's name"));
    } else if (kind == "moves") {
      ReadMotion(object);
    } else if (kind == "object") {
      const std::string& path = Word("the path of a node");
      slots.objects.emplace_back(&NodeAbove(object, path));
    } else if (kind == "sprite") {
      slots.sprites.push_back(FindSprite(Word("the sprite's name")));
    } else if (kind == "string") {
      slots.strings.push_back(Word("the text"));
    } else if (kind == "color") {
      slots.colors.push_back(ReadColor());
    } else if (kind == "component") {
      const std::string name = Word("the component's name");
      const auto maker = Makers().find(name);
      if (maker == Makers().end()) Fail("There is no component " + name);
      std::vector<std::string> words;
      while (HasWord()) words.push_back(Word(""));
      try {
        maker->second(object, words);
      } catch (const std::exception& error) {
        Fail(name + ": " + error.what());
      }
    } else if (!ReadLook(object)) {
      Fail("A node has no \"" + kind + "\"");
    }
  }

  SceneObject& NodeAbove(SceneObject& object, const std::string& path) const {
    SceneObject* part = path == "." ? &object : object.Find(path);
    if (!part) Fail("There is no node " + path + " above");
    return *part;
  }

  void ReadGroup(LayoutGroup& group, bool isRow) {
    group.direction = isRow ? LayoutGroup::Direction::ROW : LayoutGroup::Direction::COLUMN;
    if (HasWord()) group.spacing = Number("the spacing");
    while (HasWord()) {
      const std::string& option = Word("an option");
      if (option == "middle") {
        group.alignment = 0.5f;
      } else if (option == "padding") {
        const float left = Number("the left border"), top = Number("the upper border"),
                    right = Number("the right border"), bottom = Number("the lower border");
        group.padding = {left, top, right, bottom};
      } else {
        Fail("A row or column has no \"" + option + "\"");
      }
    }
  }

  void ReadMotion(SceneObject& object) {
    Motions::Motion motion;
    motion.value = Word("the animator's value");
    LineWords words(std::span(at_->words).subspan(std::exchange(word_, at_->words.size())));
    try {
      motion.move = Move::ReadChange(words);
      motion.move.ReadOptions(words);
    } catch (const std::exception& error) {
      Fail(error.what());
    }
    motion.node = motion.move.path.empty() ? &object : &NodeAbove(object, motion.move.path);
    object.GetOrAddComponent<Motions>().Add(std::move(motion));
  }

  // False where the line at hand is of another kind.
  bool ReadLook(SceneObject& object) {
    try {
      if (!ReadLookLine(object, at_->words, [this](const std::string& name) { return FindSprite(name); })) return false;
    } catch (const std::exception& error) {
      Fail(error.what());
    }
    word_ = at_->words.size();
    return true;
  }

  std::shared_ptr<const SpriteImage> FindSprite(const std::string& name) const {
    auto sprite = sprites_ ? sprites_(name) : nullptr;
    if (sprite) return sprite;
    LogInfo("Art to be described: " + source_ + ": no sprite " + name);
    auto missing = std::make_shared<SpriteImage>();
    missing->name = name;
    return missing;
  }

  void ReadImage(SceneObject& object) {
    auto& image = object.AddComponent<CanvasImage>();
    while (HasWord()) {
      if (at_->words[word_].starts_with('#')) {
        image.top = image.bottom = ReadColor();
        continue;
      }
      const std::string& option = Word("an option");
      if (option == "round")
        image.cornerRadius = Number("the radius");
      else if (option == "to")
        image.bottom = ReadColor();
      else if (option == "edge")
        image.edgeWidth = Number("the edge's width"), image.edge = ReadColor();
      else if (option == "tint")
        image.color = ReadColor();
      else if (option == "sprite")
        image.sprite = FindSprite(Word("the sprite's name"));
      else if (option == "sliced")
        image.kind = CanvasImage::Kind::SLICED;
      else if (option == "tiled")
        image.kind = CanvasImage::Kind::TILED;
      else if (option == "filled")
        image.kind = CanvasImage::Kind::FILLED;
      else
        Fail("An image has no \"" + option + "\"");
    }
  }

  void ReadText(SceneObject& object) {
    auto& text = object.AddComponent<CanvasText>();
    text.verticalAlign = CanvasText::Vertical::MIDDLE;
    while (HasWord()) {
      if (IsQuoted()) {
        text.text = Word("the text");
        continue;
      }
      const std::string& option = Word("an option");
      if (option == "size")
        text.fontSize = Number("the size");
      else if (option == "color")
        text.color = ReadColor();
      else if (option == "font")
        text.font = ReadFont();
      else if (option == "align")
        text.align = ReadAlign();
      else if (option == "shortens")
        text.shortens = true;
      else
        Fail("A text has no \"" + option + "\"");
    }
  }

  const SpriteFinder& sprites_;
  std::vector<SceneObject*> templates_;  // not known yet
  std::map<std::string, std::string> animators_;
  std::vector<std::pair<Animator*, std::string>> animated_;
};

SceneObject& MakeStandIn(std::string_view name) {
  SceneObject& root = SceneObject::CreateTemplate(std::string(name));
  RectOf(root);
  root.AddComponent<UIContainer>().isStandIn = true;
  root.AddComponent<Animator>();
  return root;
}

}  // namespace

void RegisterComponent(std::string name, ComponentMaker make) {
  Makers()[std::move(name)] = std::move(make);
}

void Register(std::string_view source, std::string_view description, const SpriteFinder& sprites) {
  for (SceneObject* made : Reader(source, description, sprites).Read()) {
    ObjectRef& place = Known()[made->name];
    if (place) place->DestroyNow();
    place = made;
  }
}

SceneObject* Find(std::string_view name) {
  const auto found = Known().find(name);
  return found == Known().end() ? nullptr : found->second.Get();
}

SceneObject& Get(std::string_view name) {
  if (SceneObject* known = Find(name)) return *known;
  LogInfo("Art to be described: the template " + std::string(name));
  SceneObject& root = MakeStandIn(name);
  Known()[std::string(name)] = &root;
  return root;
}

void RegisterTemplateAssets() {
  RegisterAssetType<SceneTemplate>({.kinds = {"template"},
                                    .make = [](AssetSource& source) -> std::shared_ptr<SceneTemplate> {
                                      const SpriteFinder sprites = [&](const std::string& name) {
                                        return source.bundle->LoadAsset<SpriteImage>(name);
                                      };
                                      std::shared_ptr<SceneTemplate> wanted;
                                      for (SceneObject* made :
                                           Reader(source.bundle->Name(), source.bytes, sprites).Read()) {
                                        if (made->name == source.name) {
                                          wanted = std::make_shared<SceneTemplate>(*made);
                                        } else {
                                          made->DestroyNow();
                                        }
                                      }
                                      if (!wanted) throw BundleError("its description has no template of that name");
                                      return wanted;
                                    },
                                    .makeUp =
                                        [](const std::string& name, const std::string& standIns) {
                                          if (standIns == "canvas")
                                            return std::make_shared<SceneTemplate>(MakeStandIn(name));
                                          SceneObject& root = SceneObject::CreateTemplate(name);
                                          Templates::AddPlate(root, name);
                                          root.AddComponent<ParticleSystem>();
                                          return std::make_shared<SceneTemplate>(root);
                                        }});
}

}  // namespace engine::CanvasTemplates
