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

// Helpers of the user interface, above all for the rules: what stands below an object, how it
// looks, where it lies on the screen, and texts.
class UIHelper {
 public:
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;

  // Find objects in the tree. With `activeObject` only children that are switched on count.
  static Ref<Transform> GetFirstChild(const Ref<Transform>& root, bool activeObject);
  static Ref<Transform> GetLastChild(const Ref<Transform>& root, bool activeObject);
  // Finds an object by its name, level by level from the root on, which counts, too. Copies of a
  // template have the template's name here.
  static Ref<Transform> FindChild(const std::string& childName, const Ref<Transform>& root);
  static Ref<engine::Component> FindComponent(const std::string& childName,
                                              const Ref<Transform>& root, const ClassRef& comType);
  static Ref<engine::Component> GetComponent(const Ref<Transform>& root, const ClassRef& comType);
  static Ref<engine::Component> FindComponentInParent(const Ref<Transform>& go,
                                                      const ClassRef& type);
  // Another name of `FindComponentInParent`.
  static Ref<engine::Component> FindComponentInParents(const Ref<Transform>& go,
                                                       const ClassRef& type);
  // The tween that lets the cells of a list come in, found from one of the cells.
  static Ref<TweenLayoutChildIn> GetTweenChildInParent(const Ref<Transform>& child);
  static bool IsObjectIsNull(const Ref<Object>& obj);

  // Put an object and all below it on a layer; `ChangeLayer` moves only the objects of one layer.
  static void SetLayer(int layer, const Ref<SceneObject>& root);
  static void ChangeLayer(int layer, int toLayer, const Ref<SceneObject>& root);
  // Switches the spring bones of an object on or off, but not those of objects below it.
  static void ActiveDynamicBones(const Ref<Transform>& transform, bool active);
  // Does nothing on a device: it is for authoring tools.
  static void PauseGameInEditor();

  // Makes all images and buttons below an object gray or coloured. Gray buttons may still answer,
  // and texts keep their colour unless `bContainText` is set.
  static void SetChildGray(const Ref<Transform>& root, bool gray, bool bContainText,
                           bool btnInteractable);
  // Reads a colour from pairs of digits for red, green, blue and perhaps alpha, without a leading
  // mark. Throws for any other text.
  static engine::Color HexToColor(const std::string& hex);
  // Colours a text by a gradient: the upper two colours, then the lower two.
  static void SetTextGradientColor(const Ref<Vorn::UI::UText>& target, const std::string& c1,
                                   const std::string& c2, const std::string& c3,
                                   const std::string& c4);
  // Changes the first colour of all particles below the object, which begin anew.
  static void ChangeGfxStartColor(const Ref<Transform>& child, engine::Color color);
  static void ChangeGfxBaseColor(const Ref<Transform>& child, engine::Color color);

  // Ends a tween that its caller has kept. Its target stays as it is, and nobody is told.
  static void Kill(const Ref<engine::Tween>& tween);
  static Ref<engine::Tween> TweenToDelay(float delayedTimer, const Delegate<void()>& callBack);
  // Changes a number of the graphic's material over time. An immediate change makes no tween and
  // tells nobody.
  static Ref<engine::Tween> SetMatFProperty(const Ref<engine::Graphic>& graphic,
                                            const std::string& propertyName, float startValue,
                                            float endValue, float duration,
                                            const Delegate<void()>& finish, bool bImmediate);

  // Lets a camera draw on top of the scene's camera, or by itself. Without a camera that draws a
  // scene it always draws by itself.
  static void ChangeCameraRenderType(const Ref<engine::Camera>& camera, bool overLay);
  static void SetMultiTouchEnabled(bool enabled);
  static std::string GetTapPanelName();
  // Whether two rectangles touch, in the space of the first transform.
  static bool ContainsRect(const Ref<Transform>& rootTrans, const Ref<Transform>& targetTrans,
                           const Ref<Transform>& otherTrans);
  // Convert a place in the world or on the screen. They answer x, and give y as a result of its
  // own.
  static float WorldToScreenPoint(const Ref<engine::Camera>& cam, engine::Vec3 pos, Out<float> y);
  static float ScreenPointToLocalPointInRectangle(const Ref<Transform>& trs,
                                                  engine::Vec2 screenPoint,
                                                  const Ref<engine::Camera>& cam, Out<float> y);

  // Texts for the rules: lengths and places count 16-bit units.
  static std::string CSStringFormat(const std::string& key, const Rest& args);
  static std::string CSStringSub(const std::string& str, int start, int len);
  static int CSStringLen(const std::string& str);
  BOOST_DESCRIBE_CLASS(UIHelper, (), (), (), ())
};

}  // namespace client
