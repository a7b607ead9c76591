/*
 * Keeps the tree of displayed objects and walks it to draw, measure, hit-test and find listeners.
 * Each of the walks that deal with places multiplies the matrix so far by the child's own, and
 * skips children that are invisible or not in their parent's frame. A container owns its children
 * through shared pointers while a child points back with a raw one, so whatever takes a child out
 * must also clear that pointer. Drawing goes from the first child to the last and hit-testing the
 * other way, so what is painted last is hit first.
 */
#include "engine/display/display_object.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/display/movie_clip.h"
#include "engine/display/text_field.h"
#include "engine/display/tweener.h"
#include "engine/draw/shapes.h"

namespace engine {

namespace {

// A NaN or an infinity would spread through every matrix below this object. Zero is finite and
// passes, which is why Hit checks the matrix before it inverts it.
float ScaleFor(float scale) {
  return std::isfinite(scale) ? scale : 1;
}

// A missing rectangle adds nothing, so an empty child far away does not stretch its parent's
// extent. The result is missing only when both are.
std::optional<Rectangle> Around(const std::optional<Rectangle>& a, const std::optional<Rectangle>& b) {
  return !a ? b : !b ? a : Union(*a, *b);
}

// A null child passes through without a warning, because being absent is not being of the wrong
// kind.
template <class T>
std::shared_ptr<T> PartAs(const DisplayObjectContainer& container, const std::shared_ptr<DisplayObject>& child,
                          std::string_view name) {
  auto part = std::dynamic_pointer_cast<T>(child);
  if (child && !part)
    LogWarning("The part " + std::string(name) + " of " + container.name + " is not of the kind that is asked for.");
  return part;
}

}  // namespace

// --- DisplayObject

DisplayObject::~DisplayObject() {
  if (hasTweens_) RemoveTweens(*this);
}

// Climbs to the topmost ancestor, so a tree has a stage only when the object at its top overrides
// this.
Stage* DisplayObject::stage() const {
  return parent_ ? parent_->stage() : nullptr;
}

Matrix DisplayObject::matrix() const {
  return Matrix::From(x, y, ScaleFor(scaleX), ScaleFor(scaleY), rotation);
}

// Each ancestor is multiplied from the left, so a point goes through this object's matrix first
// and through the topmost one last.
Matrix DisplayObject::fullMatrix() const {
  Matrix full = matrix();
  for (const DisplayObject* above = parent_; above; above = above->parent_) full = above->matrix() * full;
  return full;
}

// Measured after scale and rotation: a picture of 100 by 50 turned by 90 degrees is 50 wide.
float DisplayObject::width() const {
  auto extent = Extent(matrix());
  return extent ? extent->width : 0;
}

float DisplayObject::height() const {
  auto extent = Extent(matrix());
  return extent ? extent->height : 0;
}

// Measures with the identity matrix, so the present scale and rotation play no part: content 50
// wide that is set to 100 gets a scaleX of 2, whatever it had before. A mirrored object loses its
// negative scale.
void DisplayObject::SetWidth(float width) {
  auto extent = Extent({});
  if (extent && extent->width > 0 && std::isfinite(width)) scaleX = width / extent->width;
}

void DisplayObject::SetHeight(float height) {
  auto extent = Extent({});
  if (extent && extent->height > 0 && std::isfinite(height)) scaleY = height / extent->height;
}

// With a null container the walk runs to the topmost ancestor and the result is in its
// coordinates. An object that shows nothing gives an empty rectangle at its origin.
Rectangle DisplayObject::GetBounds(const DisplayObject* container) const {
  // Below the container its own place does not matter, which also keeps one that is scaled to nothing usable.
  Matrix toContainer = this == container ? Matrix{} : matrix();
  const DisplayObject* above = this == container ? container : parent_;
  for (; above && above != container; above = above->parent_) toContainer = above->matrix() * toContainer;
  // The walk reached the top without meeting the container, so the way leads back down through its
  // inverse. This needs both objects to have the same topmost ancestor.
  if (container && !above) toContainer = container->fullMatrix().Inverse() * toContainer;
  auto extent = Extent(toContainer);
  return extent ? *extent : Rectangle{toContainer.x, toContainer.y, 0, 0};
}

// The parent may hold the last shared pointer, in which case this object is gone when the call
// returns.
void DisplayObject::RemoveFromParent() {
  if (parent_) parent_->RemoveChild(this);
}

// The shared pointers keep the listed objects alive while listeners change the tree. The object
// must itself be held by one.
void DisplayObject::Collect(std::string_view eventType, std::vector<std::shared_ptr<DisplayObject>>& objects) {
  if (hasEventListener(eventType)) objects.push_back(shared_from_this());
}

// --- DisplayObjectContainer

DisplayObjectContainer::~DisplayObjectContainer() {
  // Children that are also held elsewhere outlive the container and must not point to it any more.
  for (auto& child : children_) child->parent_ = nullptr;
}

// Both checks come before the first change, so a throw leaves the old and the new parent as they
// were.
void DisplayObjectContainer::Insert(std::shared_ptr<DisplayObject> child, int index) {
  if (!child) throw std::invalid_argument("No child to add to " + name + ".");
  for (const DisplayObject* above = this; above; above = above->parent_)
    if (above == child.get())
      throw std::invalid_argument(name + " cannot be added to itself or to what lies inside it.");
  // Has to be read before the child leaves its old parent, since afterwards it has no stage.
  const Stage* stageBefore = child->stage();
  // A newcomer starts out shown, whatever its old parent's frame said. One that is only added
  // again keeps its state.
  if (child->parent_ != this) child->isInFrame_ = true;
  child->RemoveFromParent();
  child->parent_ = this;
  // The index counts without the child, which has been removed by now: in A B C, adding A at 2
  // gives B C A. AddChild passes 3 in that case, and the clamp makes it 2.
  children_.insert(children_.begin() + std::clamp(index, 0, numChildren()), child);
  if (!stage() || stage() == stageBefore) return;
  // Collected in full before the first listener runs, because listeners may add or remove children
  // during the walk. An object that an earlier listener removes is still told.
  std::vector<std::shared_ptr<DisplayObject>> told;
  child->Collect(Event::ADDED_TO_STAGE, told);
  for (auto& object : told) object->dispatchEvent(Event(Event::ADDED_TO_STAGE));
}

bool DisplayObjectContainer::RemoveChild(const DisplayObject* child) {
  int index = GetChildIndex(child);
  if (index < 0) return false;
  // Keeps the child alive past the erase, so that its parent pointer can still be cleared.
  std::shared_ptr<DisplayObject> kept = children_[static_cast<size_t>(index)];
  children_.erase(children_.begin() + index);
  kept->parent_ = nullptr;
  return true;
}

void DisplayObjectContainer::RemoveAllChildren() {
  // The container is already empty when the children are released at the end.
  auto removed = std::move(children_);
  children_.clear();
  for (auto& child : removed) child->parent_ = nullptr;
}

std::shared_ptr<DisplayObject> DisplayObjectContainer::GetChildAt(int index) const {
  return index >= 0 && index < numChildren() ? children_[static_cast<size_t>(index)] : nullptr;
}

std::shared_ptr<DisplayObject> DisplayObjectContainer::GetChildByName(std::string_view childName) const {
  for (const auto& child : children_)
    if (child->name == childName) return child;
  return nullptr;
}

int DisplayObjectContainer::GetChildIndex(const DisplayObject* child) const {
  for (size_t i = 0; i < children_.size(); ++i)
    if (children_[i].get() == child) return static_cast<int>(i);
  return -1;
}

// Only the children between the two places shift, by one each: in A B C D, moving A to 2 gives B C
// A D, and moving D to 1 gives A D B C.
void DisplayObjectContainer::SetChildIndex(const DisplayObject* child, int index) {
  int before = GetChildIndex(child);
  if (before < 0) return;
  auto first = children_.begin() + before, place = children_.begin() + std::clamp(index, 0, numChildren() - 1);
  if (first < place)
    std::rotate(first, first + 1, place + 1);
  else
    std::rotate(place, first, first + 1);
}

// A part is made up only when no child has the name. An existing child of another kind gives null
// and is not replaced.
std::shared_ptr<MovieClip> DisplayObjectContainer::GetMovieClip(std::string_view part) {
  auto child = GetChildByName(part);
  return PartAs<MovieClip>(*this, child ? child : GrowPart(part, false), part);
}

std::shared_ptr<TextField> DisplayObjectContainer::GetTextField(std::string_view part) {
  auto child = GetChildByName(part);
  return PartAs<TextField>(*this, child ? child : GrowPart(part, true), part);
}

std::shared_ptr<MovieClip> DisplayObjectContainer::FindMovieClip(std::string_view part) const {
  return PartAs<MovieClip>(*this, GetChildByName(part), part);
}

void DisplayObjectContainer::Paint(Painter& painter, const Matrix& matrix, const Look& look) {
  // Lives until the function returns, so it covers the children as well as the container's own
  // pictures.
  std::optional<ClipScope> clip;
  if (clipEnabled) {
    clip.emplace(painter, matrix.Around(clipRect));
    if (painter.Clip().IsEmpty()) return;
  }
  PaintOwn(painter, matrix, look);
  for (const auto& child : children_) {
    if (!child->IsShown()) continue;
    // Tints multiply on the way down, and below an additive object everything is additive, since a
    // blendMode of 0 takes over what the parent has.
    Look own{look.tint * child->colorTransform, child->blendMode == 0 ? look.blend : Blend::ADDITIVE};
    own.tint.a *= std::clamp(child->alpha, 0.0f, 1.0f);
    // Skips the whole subtree. Extent and Hit do not look at alpha, so a fully transparent object
    // still has a size and takes input.
    if (own.tint.a > 0) child->Paint(painter, matrix * child->matrix(), own);
  }
}

// Hands the combined matrix down instead of transforming the children's finished boxes, which
// would make the result too large under a rotation.
std::optional<Rectangle> DisplayObjectContainer::Extent(const Matrix& matrix) const {
  std::optional<Rectangle> extent = OwnExtent(matrix);
  for (const auto& child : children_)
    if (child->IsShown()) extent = Around(extent, child->Extent(matrix * child->matrix()));
  return extent;
}

DisplayObject* DisplayObjectContainer::Hit(Vector2 point) {
  if ((!mouseEnabled && !mouseChildrenEnabled) || (clipEnabled && !clipRect.Contains(point))) return nullptr;
  for (auto child = children_.rbegin(); child != children_.rend(); ++child) {
    if (!(*child)->IsShown()) continue;
    Matrix matrix = (*child)->matrix();
    // Such a matrix has no inverse.
    if (matrix.a * matrix.d == matrix.b * matrix.c) continue;  // scaled to nothing
    // With mouseChildrenEnabled off the container answers for its children. The first check makes
    // sure that mouseEnabled is on in that case.
    if (DisplayObject* hit = (*child)->Hit(matrix.Inverse() * point)) return mouseChildrenEnabled ? hit : this;
  }
  auto own = mouseEnabled ? OwnExtent({}) : std::nullopt;
  return own && own->Contains(point) ? this : nullptr;
}

void DisplayObjectContainer::Collect(std::string_view eventType, std::vector<std::shared_ptr<DisplayObject>>& objects) {
  DisplayObject::Collect(eventType, objects);
  for (const auto& child : children_) child->Collect(eventType, objects);
}

// Hidden children and those outside the current frame advance too.
void DisplayObjectContainer::Advance(int frames) {
  for (const auto& child : children_) child->Advance(frames);
}

// --- Graphics

void Graphics::DrawMaterial(std::shared_ptr<Material> material, const Rectangle& uv, const Rectangle& target) {
  if (material) pictures_.push_back({std::move(material), nullptr, uv, target});
}

void Graphics::DrawTexture(std::shared_ptr<Texture> texture, const Rectangle& uv, const Rectangle& target) {
  if (texture) pictures_.push_back({nullptr, std::move(texture), uv, target});
}

void Graphics::Paint(Painter& painter, const Matrix& matrix, const DisplayObject::Look& look) const {
  for (const Picture& picture : pictures_) {
    // Looked up at each drawing, so a material's present texture and tint count, not those at the
    // time of DrawMaterial.
    const Texture* texture = picture.material ? picture.material->MainTexture().get() : picture.texture.get();
    if (!texture) continue;
    Color tint = picture.material ? look.tint * picture.material->Tint() : look.tint;
    DrawPicture(painter, *texture, matrix, picture.target, tint, picture.uv, look.blend);
  }
}

std::optional<Rectangle> Graphics::Extent(const Matrix& matrix) const {
  std::optional<Rectangle> extent;
  for (const Picture& picture : pictures_) extent = Around(extent, matrix.Around(picture.target));
  return extent;
}

// --- Sprite

void Sprite::PaintOwn(Painter& painter, const Matrix& matrix, const Look& look) {
  graphics.Paint(painter, matrix, look);
}

std::optional<Rectangle> Sprite::OwnExtent(const Matrix& matrix) const {
  return graphics.Extent(matrix);
}

}  // namespace engine
