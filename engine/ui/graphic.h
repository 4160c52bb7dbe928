#pragma once
#include "engine/graphics/material.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_element.h"
#include "engine/ui/fades.h"
#include "engine/ui/vertex_helper.h"

namespace engine {

// Something visible of the user interface. Changes of its look only set a mark; its mesh is then
// built anew once, in the layout step of the frame.
class Graphic : public Component, public CanvasElement, public ResizeHandler {
 public:
  void EraseElement(int depth) override;
  void ResetElement(int depth) override;
  bool ElementValid(bool render) const override;
  CanvasElement* canvasElement() override { return this; }

  // Whether the graphic is left out of drawing, though its object is active.
  bool culled() const { return hiddenAt_ != 0; }
  // Whether pointers can hit the graphic.
  bool pointerTarget = true;

  virtual Color color() const { return color_; }
  virtual void setColor(const Color& color);
  // The material that draws the graphic. None means the plain one of the user interface.
  virtual Ref<Material> material() const { return material_; }
  virtual void setMaterial(const Ref<Material>& material);
  // The texture that the graphic shows. None means plain white.
  virtual Ref<Texture> mainTexture() const { return none; }

  // The whole picture is multiplied by tint and alpha, which needs no new mesh. The tint belongs to
  // the control that shows its state with it, the alpha to whoever fades the picture. Fades follow
  // unscaled time.
  Color tint() const { return tint_.now; }
  void fadeTint(const Color& tint, float seconds);
  float alpha() const { return alpha_.now.a; }
  void setAlpha(float alpha) { fadeAlpha(alpha, 0); }
  void fadeAlpha(float alpha, float seconds);

  // The graphic's rectangle in its own space, with edges between pixels if its canvas wants that.
  Rect pixelRect() const;
  Vec2 pixelPoint(const Vec2& point) const;
  Ref<Canvas> canvas() const { return Ref<Canvas>(canvasAbove()); }

  void markAll();
  virtual void markLayout();
  virtual void markVertices();
  virtual void markMaterial();

  // The graphic's mesh as it was last built, with all effects.
  const VertexHelper& mesh();

  void rebuild(CanvasStage stage) override;
  void onResize() override;
  // Called when the graphic was read from a file, or copied.
  void afterRead() { markAll(); }
  BOOST_DESCRIBE_CLASS(Graphic, (Component), (pointerTarget), (), (color_, material_))

 protected:
  void onEnable() override { markAll(); }
  void onDisable() override;

  // Fills the empty mesh. A plain graphic shows its rectangle in its colour.
  virtual void buildMesh(VertexHelper& mesh);

  // The transform of the graphic's object, without a counted reference. It lives as long as
  // the component.
  Transform& place() const;
  Canvas* canvasAbove() const;
  // Sets a field on which the mesh or the layout depends, and marks the graphic if this changes it.
  template <class T>
  void change(T& field, const std::type_identity_t<T>& value) {
    if (field == value) return;
    field = value;
    markLayout();
    markVertices();
  }

  // True for classes whose mesh is seldom read: it is built only then.
  bool buildsWhenRead_ = false;

 private:
  void buildNow();

  Color color_ = Color::white;
  Ref<Material> material_;
  Fading tint_, alpha_;
  uint32_t hiddenAt_ = 0;  // a bit for each depth at which something hides the graphic
  bool verticesMarked_ = false;
  VertexHelper mesh_;
  mutable Transform* place_ = nullptr;
  mutable Canvas* canvas_ = nullptr;
  mutable unsigned canvasKnown_ = 0;  // version of the tree for which canvas_ is right
};

// Stands beside a graphic and changes its mesh.
class MeshEffect : public Component {
 public:
  virtual void modifyMesh(VertexHelper& mesh) = 0;
  Ref<Graphic> graphic() const;
  BOOST_DESCRIBE_CLASS(MeshEffect, (Component), (), (), ())

 protected:
  void onEnable() override { markGraphic(); }
  void onDisable() override { markGraphic(); }
  void markGraphic() const;
};

}  // namespace engine
