#pragma once
#include "client/core/lua/value.h"
#include "client/core/object.h"
#include "engine/motion/tween.h"
#include "engine/ui/graphic.h"

namespace client {

class TweenLayoutChildIn;
namespace Vorn::UI {
class UText;
}

// Helpers of the user interface, above all for the rules: what stands below an object, how it looks, where
// it lies on the screen, and texts.
class UIHelper {
 public:
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;

  // The tree. With `activeObject` only children that are switched on count.
  static Ref<Transform> GetFirstChild(const Ref<Transform>& root, bool activeObject);
  static Ref<Transform> GetLastChild(const Ref<Transform>& root, bool activeObject);
  // The nearest by levels, itself included. Copies of a template count by the template's name.
  static Ref<Transform> FindChild(const std::string& childName, const Ref<Transform>& root);
  static Ref<engine::Component> FindComponent(const std::string& childName,
                                              const Ref<Transform>& root, const ClassRef& comType);
  static Ref<engine::Component> GetComponent(const Ref<Transform>& root, const ClassRef& comType);
  static Ref<engine::Component> FindComponentInParent(const Ref<Transform>& go,
                                                      const ClassRef& type);
  static Ref<engine::Component> FindComponentInParents(const Ref<Transform>& go,
                                                       const ClassRef& type);  // the same
  // That of the list whose cell the child is.
  static Ref<TweenLayoutChildIn> GetTweenChildInParent(const Ref<Transform>& child);
  static bool IsObjectIsNull(const Ref<Object>& obj);

  // Of the object and all below it; ChangeLayer only of those on one layer.
  static void SetLayer(int layer, const Ref<SceneObject>& root);
  static void ChangeLayer(int layer, int toLayer, const Ref<SceneObject>& root);
  static void ActiveDynamicBones(const Ref<Transform>& transform, bool active);  // not those below
  static void PauseGameInEditor();  // does nothing on a device

  // Looks. Gray buttons may still answer, and texts keep their colour unless they are meant, too.
  static void SetChildGray(const Ref<Transform>& root, bool gray, bool bContainText,
                           bool btnInteractable);
  // Pairs of digits for red, green, blue and perhaps alpha, without a mark. Throws for any other text.
  static engine::Color HexToColor(const std::string& hex);
  static void SetTextGradientColor(const Ref<Vorn::UI::UText>& target, const std::string& c1,
                                   const std::string& c2, const std::string& c3,
                                   const std::string& c4);  // upper two, then lower two
  // Of all particles below, which begin anew.
  static void ChangeGfxStartColor(const Ref<Transform>& child, engine::Color color);
  static void ChangeGfxBaseColor(const Ref<Transform>& child, engine::Color color);

  // Over time. Whoever keeps the tween can kill it: it stays as it is, and tells nobody.
  static void Kill(const Ref<engine::Tween>& tween);
  static Ref<engine::Tween> TweenToDelay(float delayedTimer, const Delegate<void()>& callBack);
  // A number of the graphic's material. An immediate change makes no tween and tells nobody.
  static Ref<engine::Tween> SetMatFProperty(const Ref<engine::Graphic>& graphic,
                                            const std::string& propertyName, float startValue,
                                            float endValue, float duration,
                                            const Delegate<void()>& finish, bool bImmediate);

  // The screen.
  // On top of the scene's camera, or by itself. It is by itself, too, when no camera draws a scene.
  static void ChangeCameraRenderType(const Ref<engine::Camera>& camera, bool overLay);
  static void SetMultiTouchEnabled(bool enabled);
  static std::string GetTapPanelName();
  // Whether two rectangles touch, in the space of the first transform.
  static bool ContainsRect(const Ref<Transform>& rootTrans, const Ref<Transform>& targetTrans,
                           const Ref<Transform>& otherTrans);
  // These answer x.
  static float WorldToScreenPoint(const Ref<engine::Camera>& cam, engine::Vec3 pos, Out<float> y);
  static float ScreenPointToLocalPointInRectangle(const Ref<Transform>& trs,
                                                  engine::Vec2 screenPoint,
                                                  const Ref<engine::Camera>& cam, Out<float> y);

  // Texts. Lengths and places count 16-bit units.
  static std::string CSStringFormat(const std::string& key, const Rest& args);
  static std::string CSStringSub(const std::string& str, int start, int len);
  static int CSStringLen(const std::string& str);
  BOOST_DESCRIBE_CLASS(UIHelper, (), (), (), ())
};

}  // namespace client
