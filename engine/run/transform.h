// Where a scene object stands, relative to its parent and in the world.
#pragma once

#include "engine/run/vector.h"

namespace engine {

class SceneObject;

class Transform {
 public:
  const Vector3& LocalPosition() const { return localPosition_; }
  const Quaternion& LocalRotation() const { return localRotation_; }
  const Vector3& LocalScale() const { return localScale_; }
  Vector3 LocalEuler() const { return localRotation_.ToEuler(); }
  void SetLocalPosition(const Vector3& position);
  void SetLocalRotation(const Quaternion& rotation);
  void SetLocalScale(const Vector3& scale);
  void SetLocalEuler(const Vector3& degrees) { SetLocalRotation(Quaternion::FromEuler(degrees)); }

  Vector3 Position() const;
  Quaternion Rotation() const;
  Vector3 Scale() const;  // along the object's own axes; only near the truth under turned, unevenly scaled parents
  void SetPosition(const Vector3& position);
  void SetRotation(const Quaternion& rotation);
  void SetEuler(const Vector3& degrees) { SetRotation(Quaternion::FromEuler(degrees)); }

  Vector3 Right() const { return Rotation() * Vector3::Right(); }
  Vector3 Up() const { return Rotation() * Vector3::Up(); }
  Vector3 Forward() const { return Rotation() * Vector3::Forward(); }

  void Rotate(const Vector3& degrees);  // about its own axes
  void LookAt(const Vector3& target, const Vector3& up = Vector3::Up());

  Vector3 ToWorld(const Vector3& localPoint) const { return LocalToWorld().Point(localPoint); }
  Vector3 ToLocal(const Vector3& worldPoint) const;
  const Affine& LocalToWorld() const;

 private:
  friend class SceneObject;
  friend class World;
  explicit Transform(SceneObject& object) : object_(object) {}
  const Transform* Parent() const;
  Vector3 DirectionToLocal(const Vector3& worldDirection) const;
  void Changed();
  // Takes the values that leave the place in the world as it was, under a new parent.
  void Keep(const Affine& place, const Quaternion& rotation);

  SceneObject& object_;
  Vector3 localPosition_;
  Quaternion localRotation_;
  Vector3 localScale_ = Vector3::One();
  mutable Affine localToWorld_;
  mutable bool isStale_ = true;
};

}  // namespace engine
