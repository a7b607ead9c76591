/*
 * Works out world places from values kept relative to the parent. The setters store a local value
 * and mark the object and everything below it stale; LocalToWorld computes a stale matrix anew,
 * parents first, and keeps it. So a fresh transform never hangs under a stale one, which lets
 * Changed stop at the first stale object. The world setters turn their argument into the parent's
 * space and go through the local ones.
 */
#include "engine/run/transform.h"

#include <cstring>

#include "engine/run/object.h"

namespace engine {
namespace {

// An axis scaled to nothing cannot be undone: what lay on it comes back as zero.
float Undo(float value, float scale) {
  return scale == 0 ? 0 : value / scale;
}
Vector3 Undo(const Vector3& v, const Vector3& scale) {
  return {Undo(v.x, scale.x), Undo(v.y, scale.y), Undo(v.z, scale.z)};
}

// To the last bit. What is set anew in each frame must not make everything below it be computed again.
template <class T>
bool IsSame(const T& a, const T& b) {
  // Bits are compared because == on vectors takes near values for equal, and a slow drift in tiny
  // steps would be lost.
  return std::memcmp(&a, &b, sizeof(T)) == 0;
}

}  // namespace

const Transform* Transform::Parent() const {
  return object_.Parent() ? &object_.Parent()->transform : nullptr;
}

void Transform::Changed() {
  if (isStale_) return;  // then everything below is stale too
  isStale_ = true;
  for (SceneObject* child : object_.Children()) child->transform.Changed();
}

const Affine& Transform::LocalToWorld() const {
  if (isStale_) {
    localToWorld_ = Affine::From(localPosition_, localRotation_, localScale_);
    if (const Transform* parent = Parent()) localToWorld_ = parent->LocalToWorld() * localToWorld_;
    isStale_ = false;
  }
  return localToWorld_;
}

void Transform::SetLocalPosition(const Vector3& position) {
  if (IsSame(position, localPosition_)) return;
  localPosition_ = position;
  Changed();
}
void Transform::SetLocalRotation(const Quaternion& rotation) {
  const Quaternion whole = Normalized(rotation);  // else many small turns would slowly scale the object
  if (IsSame(whole, localRotation_)) return;
  localRotation_ = whole;
  Changed();
}
void Transform::SetLocalScale(const Vector3& scale) {
  if (IsSame(scale, localScale_)) return;
  localScale_ = scale;
  Changed();
}

Vector3 Transform::Position() const {
  return LocalToWorld().origin;
}

// Multiplied up the chain on each call, not read from the matrix, whose axes also carry scale.
Quaternion Transform::Rotation() const {
  const Transform* parent = Parent();
  return parent ? parent->Rotation() * localRotation_ : localRotation_;
}

Vector3 Transform::Scale() const {
  const Affine& world = LocalToWorld();
  // Turns the world axes back and reads the diagonal. Under a parent scaled (2, 1, 1), a child
  // turned 90 degrees about z gives (1, 2, 1).
  Quaternion back = Rotation().Inverse();
  return {(back * world.x).x, (back * world.y).y, (back * world.z).z};
}

void Transform::SetPosition(const Vector3& position) {
  const Transform* parent = Parent();
  SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Transform::SetRotation(const Quaternion& rotation) {
  const Transform* parent = Parent();
  SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::Rotate(const Vector3& degrees) {
  SetLocalRotation(localRotation_ * Quaternion::FromEuler(degrees));
}

// A target at the object's own position gives no direction, and the world rotation becomes none.
void Transform::LookAt(const Vector3& target, const Vector3& up) {
  SetRotation(Quaternion::Look(target - Position(), up));
}

Vector3 Transform::ToLocal(const Vector3& worldPoint) const {
  const Transform* parent = Parent();
  Vector3 point = parent ? parent->ToLocal(worldPoint) : worldPoint;
  // Undoes move, turn and scale in the reverse order of Affine::From. With position 1 and scale 2
  // along x, 5 becomes (5 - 1) / 2 = 2.
  return Undo(localRotation_.Inverse() * (point - localPosition_), localScale_);
}

Vector3 Transform::DirectionToLocal(const Vector3& worldDirection) const {
  const Transform* parent = Parent();
  Vector3 direction = parent ? parent->DirectionToLocal(worldDirection) : worldDirection;
  return Undo(localRotation_.Inverse() * direction, localScale_);
}

// Parent() must already give the new parent. The rotation is set before the scale, since inParent
// measures along the new local axes: a world axis of length 1 under a parent scaled by 2 gives
// 0.5.
void Transform::Keep(const Affine& place, const Quaternion& rotation) {
  SetPosition(place.origin);
  SetRotation(rotation);
  const Transform* parent = Parent();
  auto inParent = [&](const Vector3& axis) {
    return localRotation_.Inverse() * (parent ? parent->DirectionToLocal(axis) : axis);
  };
  SetLocalScale({inParent(place.x).x, inParent(place.y).y, inParent(place.z).z});
}

}  // namespace engine
