/*
 * Builds scene objects from lines of words: a keyword picks what to add, and the words after it
 * set its sizes, colours and options. ReadPlacement and ReadWorldLine answer false to a keyword
 * that is not theirs, so a caller can try something else. The readers for single things go on to
 * the end of the line, try their own options first and leave the rest to ReadLook, which knows
 * what all renderers share and fails at an unknown word. Sizes and other required values have a
 * fixed order, while the options after them may come in any.
 */
#include "engine/draw/world_reader.h"

#include <algorithm>

#include "engine/draw/draw_order.h"
#include "engine/draw/hits.h"
#include "engine/draw/self_motion.h"

namespace engine {

Vector3 WorldReader::ReadVector() {
  const float x = Number("x"), y = Number("y"), z = Number("z");
  return {x, y, z};
}

// Takes a plain number or a name with an optional offset: "icon" is ICON and "icon+2" is ICON + 2.
// A fraction in the offset is cut off.
int WorldReader::ReadOrder() {
  using namespace DrawOrder;
  constexpr std::pair<std::string_view, int> ORDERS[] = {
      {"scenery", SCENERY}, {"ground", GROUND},       {"cell", CELL},     {"mark", MARK},
      {"floor", FLOOR},     {"highlight", HIGHLIGHT}, {"disc", DISC},     {"picture", PICTURE},
      {"overlay", OVERLAY}, {"figure", FIGURE},       {"effect", EFFECT}, {"icon", ICON}};
  if (HasNumber()) return Whole("the order", -30000, 30000);
  const std::string& word = Word("the order");
  for (auto [name, order] : ORDERS) {
    if (!word.starts_with(name)) continue;
    std::string_view rest = std::string_view(word).substr(name.size());
    if (rest.starts_with('+')) rest.remove_prefix(1);
    // If the rest is no number, the search goes on and ends in the failure below, so "iconic" is
    // refused.
    if (const auto more = rest.empty() ? 0.0f : ToNumber(rest)) return order + static_cast<int>(*more);
  }
  Fail("There is no order \"" + word + "\"");
}

// Reads one property per call, and false means that the line holds something else.
bool WorldReader::ReadPlacement(SceneObject& object) {
  if (Takes("at")) {
    object.transform.SetLocalPosition(ReadVector());
  } else if (Takes("turned")) {
    object.transform.SetLocalEuler(ReadVector());
  } else if (Takes("scale")) {
    // Missing numbers take the first one: "2" scales all three by 2, and "2 3" gives 2, 3, 2.
    const float x = Number("the scale"), y = HasNumber() ? Number("y") : x, z = HasNumber() ? Number("z") : x;
    object.transform.SetLocalScale({x, y, z});
  } else if (Takes("layer")) {
    object.layer = Whole("the layer", 0, 31);
  } else if (Takes("hidden")) {
    object.SetActive(false);
  } else {
    return false;
  }
  return true;
}

// Gives the renderer a material of its own, so that ReadLook can change it without touching other
// objects. EFFECT is the order until the line names another.
template <class Kind>
Kind& WorldReader::AddRenderer(SceneObject& object) {
  Kind& renderer = object.AddComponent<Kind>();
  renderer.sortingOrder = DrawOrder::EFFECT;
  renderer.SetSharedMaterial(std::make_shared<Material>());
  return renderer;
}

// Adds one component, or one motion, for the line's keyword. The flag given to ReadSurface says
// whether the shape is seen from behind as well: a closed box needs no back sides.
bool WorldReader::ReadWorldLine(SceneObject& object) {
  if (Takes("quad")) {
    const float width = Number("the width"), height = Number("the height");
    ReadSurface(object, Mesh::Quad(width, height), true);
  } else if (Takes("box")) {
    ReadSurface(object, Mesh::Box(ReadVector()), false);
  } else if (Takes("tube")) {
    const Vector3 sizes = ReadVector();
    ReadSurface(object, Mesh::Tube(sizes.x, sizes.y, sizes.z), true);
  } else if (Takes("card")) {
    auto& card = AddRenderer<SpriteRenderer>(object);
    card.size.x = Number("the width"), card.size.y = Number("the height");
    // "picture" has to be caught before ReadLook, which would put it into the material instead of
    // the card's sprite.
    while (HasWord()) {
      if (Takes("picture"))
        card.sprite = FindSprite(Word("the picture's name"));
      else
        ReadLook(card, card.color);
    }
  } else if (Takes("line")) {
    auto& line = AddRenderer<LineRenderer>(object);
    line.width = Number("the width");
    while (HasWord()) ReadLook(line, line.color);
  } else if (Takes("label")) {
    ReadLabel(AddRenderer<TextRenderer>(object));
  } else if (Takes("particles")) {
    ReadParticles(AddRenderer<ParticleSystem>(object));
  } else if (Takes("collider")) {
    auto& collider = object.AddComponent<BoxCollider>();
    collider.size = ReadVector();
    if (Takes("at")) collider.center = ReadVector();
  } else if (Takes("sorted")) {
    object.AddComponent<SortingGroup>().sortingOrder = ReadOrder();
  } else if (Takes("tinted")) {
    // A second such line changes the colour of the same group instead of adding another.
    object.GetOrAddComponent<TintGroup>().color = ReadColor();
  } else if (Takes("animates")) {
    ReadSelfMotion(object);
  } else {
    return false;
  }
  return true;
}

// Reads one option. The colour is passed in because its home differs: a card or a line has a field
// for it, while ReadSurface keeps it back until the line has ended. If an option is repeated, the
// last one counts.
void WorldReader::ReadLook(Renderer& renderer, Color& color) {
  Material& material = *renderer.SharedMaterial();
  if (HasColor())
    color = ReadColor();
  else if (Takes("picture"))
    material.SetMainTexture(FindSprite(Word("the picture's name"))->texture);
  else if (Takes("additive"))
    material.isAdditive = true;
  else if (Takes("shader"))
    material.SetShader(Word("the shader's name"));
  else if (Takes("order"))
    renderer.sortingOrder = ReadOrder();
  else if (Takes("facing"))
    renderer.facesCamera = true;
  else if (Takes("off"))
    renderer.SetEnabled(false);
  else
    Fail("Here is no place for \"" + Word("") + "\"");
}

// The options that move vertices work at once and in the order written. "at 0 5 0 foot" ends with
// the lowest point at 0, for foot undoes the lift, while "foot at 0 5 0" ends with it at 5.
void WorldReader::ReadSurface(SceneObject& object, std::shared_ptr<Mesh> mesh, bool showsBothSides) {
  auto& renderer = AddRenderer<MeshRenderer>(object);
  renderer.SetSharedMesh(mesh);
  Color color;
  std::optional<Color> below;
  while (HasWord()) {
    if (Takes("to")) {
      below = ReadColor();
    } else if (Takes("oneside")) {
      showsBothSides = false;
    } else if (Takes("flat")) {
      // Lays an upright shape on the ground: (1, 2, 0) becomes (1, 0, 2).
      for (Vector3& vertex : mesh->vertices) vertex = {vertex.x, -vertex.z, vertex.y};
    } else if (Takes("foot")) {
      // Puts the lowest point at height 0, so heights from -1 to 1 become 0 to 2. The mesh must
      // have vertices.
      const float lowest = std::ranges::min(mesh->vertices, {}, &Vector3::y).y;
      for (Vector3& vertex : mesh->vertices) vertex.y -= lowest;
    } else if (Takes("at")) {
      const Vector3 shift = ReadVector();
      for (Vector3& vertex : mesh->vertices) vertex += shift;
    } else {
      ReadLook(renderer, color);
    }
  }
  // Set after the loop, because "oneside" may stand anywhere in the line.
  renderer.SharedMaterial()->showsBothSides = showsBothSides;
  // One colour goes into the material. Two are blended into the vertices instead, by the texture's
  // v: the one after "to" at 0, the other at 1, and at 0.25 three quarters of the former. Colours
  // that the mesh already has are multiplied, not replaced. This needs a texture coordinate for
  // each vertex.
  if (!below) return renderer.SharedMaterial()->SetColor("_Color", color);
  mesh->colors.resize(mesh->vertices.size());
  for (size_t i = 0; i < mesh->colors.size(); ++i)
    mesh->colors[i] = mesh->colors[i] * Lerp(*below, color, mesh->uvs[i].y);
}

// The words shown come first and are required.
void WorldReader::ReadLabel(TextRenderer& label) {
  label.text = Word("the words");
  while (HasWord()) {
    if (Takes("size"))
      label.size = Number("the size");
    else if (Takes("font"))
      label.font = ReadFont();
    else if (Takes("edge"))
      label.edge = ReadColor();
    else
      ReadLook(label, label.color);
  }
}

void WorldReader::ReadParticles(ParticleSystem& system) {
  // A line without "burst" starts with none, whatever the component's own default is.
  system.burst = 0;
  while (HasWord())
    if (!ReadParticleOption(system)) ReadLook(system, system.startColor);
}

// Tries one option and returns false without a change if the word is not one of the particles', so
// that ReadParticles can pass it to ReadLook.
bool WorldReader::ReadParticleOption(ParticleSystem& system) {
  using P = ParticleSystem;
  // Each word leads to the member it sets, so "rate 20" stores 20 in system.rate. A new plain
  // number needs just an entry here.
  constexpr std::pair<std::string_view, float P::*> NUMBERS[] = {
      {"lasts", &P::duration},     {"after", &P::delay},         {"rate", &P::rate},      {"life", &P::lifetime},
      {"speed", &P::startSpeed},   {"size", &P::startSize},      {"grows", &P::growth},   {"radius", &P::radius},
      {"gravity", &P::gravity},    {"drag", &P::drag},           {"spin", &P::spin},      {"orbit", &P::orbit},
      {"varies", &P::sizeVariety}, {"appears", &P::fadeInShare}, {"holds", &P::holdShare}};
  constexpr std::pair<std::string_view, bool P::*> SWITCHES[] = {
      {"loops", &P::loops}, {"flat", &P::liesFlat}, {"aimed", &P::pointsAhead}, {"trails", &P::staysBehind}};
  constexpr std::pair<std::string_view, P::Shape> SHAPES[] = {{"fountain", P::Shape::FOUNTAIN},
                                                              {"sphere", P::Shape::SPHERE},
                                                              {"ring", P::Shape::RING},
                                                              {"circle", P::Shape::CIRCLE},
                                                              {"rise", P::Shape::RISE}};
  for (auto [name, member] : NUMBERS)
    if (Takes(name)) return system.*member = Number("a number"), true;
  for (auto [name, member] : SWITCHES)
    if (Takes(name)) return system.*member = true;
  for (auto [name, shape] : SHAPES)
    if (Takes(name)) return system.shape = shape, true;
  if (Takes("burst"))
    system.burst = Whole("the number of particles", 0, 1000);
  else if (Takes("most"))
    system.maxParticles = Whole("the number of particles", 0, 1000);
  else if (Takes("within"))
    system.boxSize = ReadVector();
  else if (Takes("at"))
    system.origin = ReadVector();
  else if (Takes("to"))
    system.endColor = ReadColor();
  else if (Takes("waits"))
    system.playsAtOnce = false;
  else if (Takes("sheet"))
    system.sheetColumns = Whole("the columns", 1, 64), system.sheetRows = Whole("the rows", 1, 64);
  else
    return false;
  return true;
}

// What moves, the beginning, the end and the seconds are required in this order.
void WorldReader::ReadSelfMotion(SceneObject& object) {
  SelfMotion::Motion motion;
  if (!SelfMotion::Find(Word("what moves"), motion.property)) Fail("Nothing can move like that");
  motion.from = Number("the beginning"), motion.to = Number("the end"), motion.seconds = Number("the seconds");
  while (HasWord()) {
    // A word that is no option is taken for the name of a curve, and an unknown one fails.
    if (Takes("after"))
      motion.delay = Number("the seconds");
    else if (Takes("returns"))
      motion.returns = true;
    else if (Takes("loops"))
      motion.loops = true;
    else if (const std::string& name = Word(""); !(motion.curve = EaseType::FindEasing(name)))
      Fail("There is no curve " + name);
  }
  // Several such lines on one object gather their motions in one component.
  object.GetOrAddComponent<SelfMotion>().Add(motion);
}

}  // namespace engine
