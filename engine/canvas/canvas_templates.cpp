/*
 * Turns text descriptions of canvas screens into template objects and hands them out by name. A
 * TemplateReader first notes only where each template starts and collects the animators' texts.
 * Build then walks down the deeper lines, adds objects and components as it goes, and follows "is"
 * into other templates of the same description. Register builds a whole description into the
 * shared map that Find and Get read, while MakeTemplate builds one template for a bundle and
 * leaves that map alone. Makers of components have to be registered before a template that uses
 * them is built.
 */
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
#include "engine/draw/drawing.h"
#include "engine/draw/scene_template.h"
#include "engine/draw/templates.h"
#include "engine/draw/world_reader.h"
#include "engine/run/loop_state.h"

namespace engine::CanvasTemplates {
namespace {

// Made at the first call, so registering from a static initializer elsewhere finds it ready. The
// transparent std::less<> lets Find look up a string_view without making a string of it.
std::map<std::string, ObjectRef, std::less<>>& Known() {
  static std::map<std::string, ObjectRef, std::less<>> known;
  return known;
}

std::map<std::string, ComponentMaker, std::less<>>& Makers() {
  static std::map<std::string, ComponentMaker, std::less<>> makers;
  return makers;
}

// The object itself counts too: one with two childless children gives 3.
size_t CountOf(const SceneObject& object) {
  size_t count = 1;
  for (const SceneObject* inside : object.Children()) count += CountOf(*inside);
  return count;
}

// The lines stay as they were read, so one reader can build a template many times, going through
// its text anew each time. Names after "is" are looked up in this description alone, not in
// Known().
class TemplateReader : WorldReader {
 public:
  TemplateReader(std::string_view source, std::string_view description) : WorldReader(source, description) {
    for (size_t i = 0; i < lines_.size(); ++i) {
      // Apart from those of an animator, deeper lines wait for Build, so a mistake in them shows
      // only when their template is built.
      if (lines_[i].depth > 0) continue;
      Begin(lines_[i]);
      if (Takes("template") || Takes("thing")) {
        // Templates and things share one set of names, where a second use is an error. A later
        // animator simply replaces an earlier one.
        if (!places_.emplace(Word("the template's name"), i).second) Fail("There is a template of this name already");
      } else if (Takes("animator")) {
        ReadAnimator(i);
      } else {
        Fail("A description holds templates, things and animators, no \"" + Word("") + "\"");
      }
    }
  }

  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (const auto& [name, place] : places_) names.push_back(name);
    return names;
  }

  // The templates are the caller's. When one is broken, nothing is left of any.
  std::vector<SceneObject*> Build(const std::vector<std::string>& names, const SpriteFinder& sprites) {
    // Only borrowed: the finder has to outlive this call, and FindSprite may run only during it.
    sprites_ = &sprites;
    animated_.clear();
    // A build that failed inside a nested template threw before the count went back down, so it
    // starts anew here.
    nesting_ = 0;
    things_ = 0;
    std::vector<SceneObject*> made;
    try {
      // A root joins the list before it is read, so the catch below destroys the half-read one as
      // well.
      for (const std::string& name : names) ReadRoot(*made.emplace_back(&SceneObject::CreateTemplate(name)));
    } catch (...) {
      for (SceneObject* root : made) root->DestroyNow();
      throw;
    }
    // Waits until every template has been read, so a broken one registers nothing. The exchange
    // empties the list: later builds of this reader do not register again, while a failed build
    // keeps it for the next.
    for (const auto& [name, text] : std::exchange(animators_, {})) Animator::RegisterController(name, text);
    for (const auto& [animator, name] : animated_) animator->SetController(name);
    return made;
  }

 private:
  // Declarators are initialized from left to right, so the width takes the first word. As two
  // arguments of one call, the reads could happen in either order.
  Vector2 ReadSize() {
    const float width = Number("the width"), height = Number("the height");
    return {width, height};
  }

  size_t PlaceOf(const std::string& name) const {
    const auto found = places_.find(name);
    if (found == places_.end()) Fail("There is no template " + name);
    return found->second;
  }

  // In "template Card 300 200" the size follows the name and makes the root 300 by 200; a thing
  // has none. The name is read again only to get past it.
  void ReadRoot(SceneObject& root) {
    const size_t place = PlaceOf(root.name);
    Begin(lines_[place]);
    const bool isThing = Word("") == "thing";
    Word("");
    if (!isThing) RectOf(root).sizeDelta = ReadSize();
    ReadOptions(root, place);
  }

  // The rest of the line of a thing or a part, and what is inside.
  size_t ReadOptions(SceneObject& object, size_t place) {
    // Kept until the line is used up: reading the nested template begins other lines, and the rest
    // of this one would be lost.
    std::optional<size_t> nested;
    while (HasWord()) {
      if (Takes("is"))
        nested = PlaceOf(Word("the template's name"));
      else if (!ReadPlacement(object))
        Fail("A part has no \"" + Word("") + "\"");
    }
    if (nested) ReadNested(object, *nested);
    // Comes after the nested template, so that lines inside this one can reach its nodes with
    // "in".
    return ReadInside(object, place);
  }

  void ReadNested(SceneObject& object, size_t place) {
    // Templates that hold each other would go on without end, so the seventeenth level is refused,
    // even in a chain that would stop by itself.
    if (++nesting_ > 16) Fail("This template holds itself");
    ReadInside(object, place);
    --nesting_;
  }

  void ReadAnimator(size_t place) {
    const std::string name = Word("the animator's name");
    std::string text;
    size_t i = place + 1;
    for (; i < lines_.size() && lines_[i].depth > 0; ++i) {
      // One space after each word and one break after each line: the controller's text loses its
      // indentation.
      for (const std::string& word : lines_[i].words) text += word + " ";
      text += "\n";
    }
    try {
      // Checked at once, so a broken animator fails in the constructor, before any object is made.
      Animator::CheckController(text);
    } catch (const std::exception& error) {
      Fail(name + ": " + error.what());
    }
    animators_[name] = text;
  }

  // Carries out the lines below the one at place and returns the index of the first that is no
  // longer inside. From a line of depth 0 it takes those of depth 1; the recursive calls for
  // nodes, parts and "in" use up what is deeper and say where to go on.
  size_t ReadInside(SceneObject& object, size_t place) {
    const int depth = lines_[place].depth + 1;
    size_t i = place + 1;
    while (i < lines_.size() && lines_[i].depth >= depth) {
      Begin(lines_[i]);
      // A line of a nested template counts again each time the template is used.
      Grow(1);
      // Deeper lines were used up by the calls below, so one met here hangs under a line that
      // holds nothing, or is indented by more than one step.
      if (lines_[i].depth > depth) Fail("Only templates, nodes and parts have anything inside");
      if (Takes("node")) {
        i = ReadNode(object, i);
      } else if (Takes("part")) {
        SceneObject& part = SceneObject::Create(Word("the part's name"), &object);
        part.layer = object.layer;
        i = ReadOptions(part, i);
      } else if (Takes("in")) {
        // Opens a node that exists already, such as one from a nested template, and adds to it
        // instead of making another.
        i = ReadInside(NodeAbove(object, Word("the path of a node")), i);
      } else {
        // ReadPart sees only the lines that ReadWorldLine has declined.
        if (!ReadWorldLine(object)) ReadPart(object, Word("a word"));
        // A line has to be used up to its last word, so a misplaced option is an error and not
        // passed over.
        if (HasWord()) Fail("\"" + Word("") + "\" is too much here");
        ++i;
      }
    }
    return i;
  }

  size_t ReadNode(SceneObject& parent, size_t place) {
    CanvasRect& rect = AddRect(parent, Word("the node's name"));
    // Remembered so that "from" can set it again after moving the anchors; "at" and "from" may
    // therefore come in either order.
    Vector2 position;
    std::optional<size_t> nested;
    if (Takes("fill")) {
      const float left = Number("the left border"), top = Number("the upper border"),
                  right = Number("the right border"), bottom = Number("the lower border");
      // The text names the borders as left, top, right, bottom, but Fill takes left, bottom,
      // right, top.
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
        // One point serves as both anchors and as the pivot: "from 1 1" ties the node's upper
        // right corner to that of its parent.
        rect.anchorMin = rect.anchorMax = rect.pivot = ReadSize();
        rect.SetAnchoredPosition({position.x, position.y, 0});
      } else if (option == "hidden") {
        rect.Object().SetActive(false);
      } else if (option == "turned") {
        rect.GetTransform().SetLocalEuler({0, 0, Number("the angle")});
      } else if (option == "scale") {
        // "scale 2" gives 2, 2, 2 and "scale 2 3" gives 2, 3, 2.
        const float x = Number("the scale"), y = HasNumber() ? Number("the scale") : x;
        rect.GetTransform().SetLocalScale({x, y, x});
      } else if (option == "pivot") {
        rect.pivot = ReadSize();
      } else if (option == "is") {
        nested = PlaceOf(Word("the template's name"));
      } else if (option == "like") {
        const SceneObject& original = NodeAbove(parent, Word("the path of a node"));
        // Clones have no lines of their own that would count them, so they are counted here,
        // before the first is made.
        Grow(CountOf(original));
        // Cloned while the options are still being read, hence ahead of a nested template and of
        // the node's own lines.
        for (SceneObject* inside : original.Children()) inside->Clone(&rect.Object());
      } else if (option == "free") {
        rect.Object().AddComponent<LayoutElement>().ignoresLayout = true;
      } else {
        Fail("A node has no \"" + option + "\"");
      }
    }
    if (nested) ReadNested(rect.Object(), *nested);
    return ReadInside(rect.Object(), place);
  }

  // All parts of a node share its one container. Kinds that store something there append it, so
  // the order of the lines is the order in its lists.
  void ReadPart(SceneObject& object, const std::string& kind) {
    UIContainer& slots = object.GetOrAddComponent<UIContainer>();
    if (kind == "image") return ReadImage(object);
    if (kind == "text") return ReadText(object);
    if (kind == "row" || kind == "column") {
      ReadGroup(object.AddComponent<LayoutGroup>(), kind == "row");
    } else if (kind == "fits") {
      auto& fitter = object.AddComponent<ContentSizeFitter>();
      if (HasWord()) {
        // A number does two things: it turns on fitting the width and bounds it. Without one the
        // fitter keeps its defaults.
        fitter.fitsWidth = true;
        fitter.mostWidth = Number("the greatest width");
      }
    } else if (kind == "scrolls") {
      // The scrolled content takes its turn among the "object" lines of this node.
      slots.objects.emplace_back(&AddScrollRect(object).content->Object());
    } else if (kind == "button") {
      // Takes the element the node has at this moment, so the line of its image or text has to
      // stand above this one.
      object.AddComponent<Button>().face = object.GetComponent<CanvasElement>();
    } else if (kind == "toggle") {
      auto& toggle = object.AddComponent<Toggle>();
      toggle.face = object.GetComponent<CanvasElement>();
      if (HasWord()) toggle.mark = NodeAbove(object, Word("")).GetComponent<CanvasElement>();
      // Brings the mark in step at once: the toggle starts off, and without this its mark would
      // stay enabled.
      toggle.SetIsOnWithoutNotify(false);
    } else if (kind == "slider") {
      auto& slider = object.AddComponent<Slider>();
      slider.fill = &RectOf(NodeAbove(object, Word("the path of its fill")));
      if (HasWord()) slider.handle = &RectOf(NodeAbove(object, Word("")));
      // Moves the fill and the handle to the start, wherever their own lines have put them.
      slider.SetValueWithoutNotify(0);
    } else if (kind == "clips") {
      object.AddComponent<CanvasClip>();
    } else if (kind == "material") {
      auto& material = slots.materials.emplace_back(std::make_shared<Material>());
      material->name = Word("the material's name");
      // Colour, picture and "additive" may each be left out, but are understood only in this
      // order. One out of turn is left over and fails the line.
      if (HasColor()) material->SetColor("_Color", ReadColor());
      if (Takes("picture")) material->SetMainTexture(FindSprite(Word("the picture's name"))->texture);
      material->isAdditive = Takes("additive");
    } else if (kind == "group") {
      object.AddComponent<CanvasGroup>();
    } else if (kind == "animated") {
      // Only noted here, as the controller may come from this very description and is not
      // registered before Build has read everything.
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
      // What the maker throws is raised anew by Fail, with the component's name in front.
      try {
        maker->second(object, words);
      } catch (const std::exception& error) {
        Fail(name + ": " + error.what());
      }
    } else if (!ReadLook(object)) {
      Fail("A node has no \"" + kind + "\"");
    }
  }

  // "." is the object itself. Lines are carried out in order, so a path cannot lead to a node
  // described further down.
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
      } else if (option == "wraps") {
        group.lineSpacing = Number("the distance of the lines");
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
    // Hands over the words not read yet and moves the cursor to the end in one step; otherwise
    // ReadInside would take them for leftovers.
    LineWords words(std::span(at_->words).subspan(std::exchange(word_, at_->words.size())));
    try {
      motion.move = NodeMove::ReadChange(words);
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
    // ReadLookLine was given the whole line and does not move the cursor, so it is moved here.
    word_ = at_->words.size();
    return true;
  }

  // Does not return null: the caller's finder comes first, then the standard pictures, and at last
  // an empty sprite that bears the name. A missing picture is logged but does not break the
  // template.
  std::shared_ptr<const SpriteImage> FindSprite(const std::string& name) const override {
    auto sprite = *sprites_ ? (*sprites_)(name) : nullptr;
    if (!sprite) sprite = StandardPicture(name);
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
        // A bare colour sets both ends, and "to" after it changes the lower one alone. The other
        // way round, the bare colour would overwrite what "to" had set.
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
      else if (option == "untouched")
        image.takesPointer = false;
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
      // Asked first, so that a quoted "size" is shown as text and not taken for an option.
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
      else if (option == "untouched")
        text.takesPointer = false;
      else if (option == "shortens")
        text.shortens = true;
      else
        Fail("A text has no \"" + option + "\"");
    }
  }

  std::map<std::string, size_t> places_;          // of the templates' first lines
  std::map<std::string, std::string> animators_;  // not known yet
  const SpriteFinder* sprites_ = nullptr;         // these three while something is built
  int nesting_ = 0;
  std::vector<std::pair<Animator*, std::string>> animated_;
};

SceneObject& MakeStandIn(std::string_view name) {
  SceneObject& root = SceneObject::CreateTemplate(std::string(name));
  RectOf(root);
  root.AddComponent<UIContainer>().isStandIn = true;
  root.AddComponent<Animator>();
  return root;
}

// A bundle's description is taken apart once, however many templates are loaded from it.
struct ReadDescriptions {
  struct Entry {
    std::string text;
    std::unique_ptr<TemplateReader> reader;
  };
  std::map<std::string, Entry> byBundle;
};

std::shared_ptr<SceneTemplate> MakeTemplate(AssetSource& source) {
  ReadDescriptions::Entry& read = LoopState<ReadDescriptions>().byBundle[source.bundle->Name()];
  // The bundle's name alone is not enough: when other bytes come under the same name, the text
  // differs and a new reader is made.
  if (!read.reader || read.text != source.bytes)
    read = {source.bytes, std::make_unique<TemplateReader>(source.bundle->Name(), source.bytes)};
  const SpriteFinder sprites = [&](const std::string& name) -> std::shared_ptr<const SpriteImage> {
    // Bundles ignore the case of letters, but the thing "Star" must not hide the standard picture "star".
    auto standard = StandardPicture(name);
    if (standard && std::ranges::count(source.bundle->AssetNames(), name) == 0) return standard;
    return source.bundle->LoadAsset<SpriteImage>(name);
  };
  // One name goes in, so front() is its root; a broken template has thrown before.
  return std::make_shared<SceneTemplate>(*read.reader->Build({source.name}, sprites).front());
}

}  // namespace

// A second maker of the same name replaces the first. Lines look theirs up while a template is
// built, not when the description is taken apart.
void RegisterComponent(std::string name, ComponentMaker make) {
  Makers()[std::move(name)] = std::move(make);
}

void Register(std::string_view source, std::string_view description, const SpriteFinder& sprites) {
  TemplateReader reader(source, description);
  // Build finishes or throws before the first old template goes, so a broken description leaves
  // Known() as it was.
  for (SceneObject* made : reader.Build(reader.Names(), sprites)) {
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
  // Kept like a real template: the next Get finds it and logs nothing, and a later Register
  // replaces it.
  Known()[std::string(name)] = &root;
  return root;
}

void RegisterTemplateAssets() {
  RegisterAssetType<SceneTemplate>(
      {.kinds = {"template"}, .make = MakeTemplate, .makeUp = [](const std::string& name, const std::string& standIns) {
         // Only "canvas" asks for an interface root; other values give a plate with a particle
         // system. Neither enters Known().
         if (standIns == "canvas") return std::make_shared<SceneTemplate>(MakeStandIn(name));
         SceneObject& root = SceneObject::CreateTemplate(name);
         Templates::AddPlate(root, name);
         root.AddComponent<ParticleSystem>();
         return std::make_shared<SceneTemplate>(root);
       }});
}

}  // namespace engine::CanvasTemplates
