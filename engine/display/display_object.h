// What a stage shows: objects in a tree, each with a place, a scale, a turn and a tint relative to its parent. Units
// are stage pixels, y grows downwards. Positions, scales and the like are plain fields: set them at any time.
//
// Objects are held by shared pointers; a container holds its children, and a child knows its parent.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/event_dispatcher.h"
#include "engine/draw/color.h"
#include "engine/draw/material.h"
#include "engine/draw/painter.h"
#include "engine/draw/rectangle.h"
#include "engine/run/object.h"

namespace engine {

class DisplayObjectContainer;
class MovieClip;
class Stage;
class TextField;

// Callbacks that may come later refer to one by a Handle, which can also be taken while it is being constructed.
class DisplayObject : public EventDispatcher, public EngineObject, public std::enable_shared_from_this<DisplayObject> {
 public:
  DisplayObject() = default;
  ~DisplayObject() override;

  std::string name;
  int userData = 0;
  float x = 0, y = 0;
  float scaleX = 1, scaleY = 1;  // one that is no finite number counts as 1
  float rotation = 0;            // degrees, clockwise
  float alpha = 1;               // clamped only when drawn
  Color colorTransform;          // multiplies the colours of this object and of all below it
  bool visible = true;
  bool mouseEnabled = true;
  int blendMode = 0;  // 0 normal, everything else additive

  DisplayObjectContainer* parent() const { return parent_; }
  virtual Stage* stage() const;

  // The extent in the parent's space. Setting one changes only that axis's scale; an empty object keeps its scale.
  virtual float width() const;
  virtual float height() const;
  virtual void SetWidth(float width);
  virtual void SetHeight(float height);

  // Around everything visible in it, in the coordinates of any other object; its own visibility does not matter.
  Rectangle GetBounds(const DisplayObject* container) const;
  Matrix matrix() const;      // to the parent
  Matrix fullMatrix() const;  // to the topmost ancestor
  Vector2 localToGlobal(Vector2 point) const { return fullMatrix() * point; }
  Vector2 globalToLocal(Vector2 point) const { return fullMatrix().Inverse() * point; }

  void RemoveFromParent();

  // --- For the kinds of objects

  struct Look {
    Color tint;
    Blend blend = Blend::NORMAL;
  };
  // Draws this object, whose own place and look are already in the arguments.
  virtual void Paint(Painter& painter, const Matrix& matrix, const Look& look) = 0;
  // Around what it shows when its coordinates are transformed so; none when it shows nothing.
  virtual std::optional<Rectangle> Extent(const Matrix& matrix) const = 0;
  // The topmost object at the point (in this object's coordinates) that takes input.
  virtual DisplayObject* Hit(Vector2 point) = 0;
  // Of this object and everything below it those that listen to that event, parents first.
  virtual void Collect(std::string_view eventType, std::vector<std::shared_ptr<DisplayObject>>& objects);
  // Clip frames that went by; only called when there are any.
  virtual void Advance(int) {}

 protected:
  bool IsShown() const { return visible && isInFrame_; }

 private:
  friend class DisplayObjectContainer;
  friend class Tweener;
  DisplayObjectContainer* parent_ = nullptr;
  bool isInFrame_ = true;  // the parent's current frame holds it
  bool hasTweens_ = false;
};

class DisplayObjectContainer : public DisplayObject {
 public:
  ~DisplayObjectContainer() override;

  bool mouseChildrenEnabled = true;
  // In this container's coordinates; moves nothing.
  Rectangle clipRect;
  bool clipEnabled = false;

  // Takes the child from its old parent. AddChild puts it on top, as does an index past the end. Gives the child back.
  template <class T>
  std::shared_ptr<T> AddChild(std::shared_ptr<T> child) {
    Insert(child, numChildren());
    return child;
  }
  template <class T>
  std::shared_ptr<T> AddChildAt(std::shared_ptr<T> child, int index) {
    Insert(child, index);
    return child;
  }
  bool RemoveChild(const DisplayObject* child);  // false when it is no child of this container
  bool RemoveChild(const std::shared_ptr<DisplayObject>& child) { return RemoveChild(child.get()); }
  void RemoveAllChildren();

  int numChildren() const { return static_cast<int>(children_.size()); }
  // The lowest is drawn first. Null outside the range.
  std::shared_ptr<DisplayObject> GetChildAt(int index) const;
  // Among the direct children only, the first of that name; null without.
  std::shared_ptr<DisplayObject> GetChildByName(std::string_view name) const;
  int GetChildIndex(const DisplayObject* child) const;  // -1 when it is no child
  void SetChildIndex(const DisplayObject* child, int index);
  const std::vector<std::shared_ptr<DisplayObject>>& Children() const { return children_; }

  // A part of a symbol by its name. What the artwork lacks is made up, with its name on it, and logged once. Null when
  // the child is of another kind (logged), and for a missing child of anything that was made by code.
  std::shared_ptr<MovieClip> GetMovieClip(std::string_view name);
  std::shared_ptr<TextField> GetTextField(std::string_view name);
  // For parts that may be absent: nothing is made up.
  std::shared_ptr<MovieClip> FindMovieClip(std::string_view name) const;

  void Paint(Painter& painter, const Matrix& matrix, const Look& look) override;
  std::optional<Rectangle> Extent(const Matrix& matrix) const override;
  DisplayObject* Hit(Vector2 point) override;
  void Collect(std::string_view eventType, std::vector<std::shared_ptr<DisplayObject>>& objects) override;
  void Advance(int frames) override;

 protected:
  // What lies below the children.
  virtual void PaintOwn(Painter&, const Matrix&, const Look&) {}
  virtual std::optional<Rectangle> OwnExtent(const Matrix&) const { return std::nullopt; }
  // Makes up a part that the symbol does not describe; null where this container stands for no symbol.
  virtual std::shared_ptr<DisplayObject> GrowPart(std::string_view /*part*/, bool /*isText*/) { return nullptr; }
  void SetInFrame(DisplayObject& child, bool isInFrame) { child.isInFrame_ = isInFrame; }

 private:
  void Insert(std::shared_ptr<DisplayObject> child, int index);
  std::vector<std::shared_ptr<DisplayObject>> children_;
};

// Pictures drawn into an object by code.
class Graphics {
 public:
  void Clear() { pictures_.clear(); }
  // The part `uv` (shares from the upper left corner) stretched over `target`. Of a material that has been destroyed
  // nothing is drawn.
  void DrawMaterial(std::shared_ptr<Material> material, const Rectangle& uv, const Rectangle& target);
  void DrawTexture(std::shared_ptr<Texture> texture, const Rectangle& uv, const Rectangle& target);

  bool IsEmpty() const { return pictures_.empty(); }
  void Paint(Painter& painter, const Matrix& matrix, const DisplayObject::Look& look) const;
  std::optional<Rectangle> Extent(const Matrix& matrix) const;

 private:
  struct Picture {
    std::shared_ptr<Material> material;
    std::shared_ptr<Texture> texture;
    Rectangle uv, target;
  };
  std::vector<Picture> pictures_;
};

// A container that can be drawn into.
class Sprite : public DisplayObjectContainer {
 public:
  Graphics graphics;

 protected:
  void PaintOwn(Painter& painter, const Matrix& matrix, const Look& look) override;
  std::optional<Rectangle> OwnExtent(const Matrix& matrix) const override;
};

}  // namespace engine
