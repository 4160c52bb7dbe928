// Shows the engine layer to Lua, since the engine itself knows nothing of Lua.
#include "client/core/lua/lua.h"
#include "client/core/slips.h"
#include "engine/assets/bundle.h"
#include "engine/assets/template.h"
#include "engine/base/entity.h"
#include "engine/base/json_node.h"
#include "engine/device/bridge.h"
#include "engine/device/device.h"
#include "engine/device/prefs.h"
#include "engine/frame/input.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/camera_settings.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/scene_look.h"
#include "engine/math/math.h"
#include "engine/math/random.h"
#include "engine/media/audio_source.h"
#include "engine/media/sounds.h"
#include "engine/media/video.h"
#include "engine/motion/animation.h"
#include "engine/motion/animator.h"
#include "engine/motion/emitter.h"
#include "engine/motion/tween.h"
#include "engine/painting/painting.h"
#include "engine/pipeline/draw_context.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/navigation.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/event_trigger.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/raw_image.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"

// Exposes a value that the engine's class gives and takes by methods. Lua reads and writes it like
// a field.
#define LUA_PROPERTY(Class, name, setter) LUA_FIELD_AT(__COUNTER__, Class, name, setter)
// This step in between lets __COUNTER__ become a number before ## pastes it. Pasted at once, each
// variable would be called luaField__COUNTER__, and the second use would clash with the first.
#define LUA_FIELD_AT(Count, Class, name, setter) LUA_FIELD_AS(Count, Class, name, setter)
// The variable exists only so that its initializer runs when the program starts; nothing reads it.
// Within this file the lines run from top to bottom, but the order among source files isn't fixed,
// so other static initializers can't count on these entries. The getter's name is also the name in
// Lua, so renaming that method renames the property for the rules.
#define LUA_FIELD_AS(Count, Class, name, setter)            \
  [[maybe_unused]] static const bool luaField##Count = [] { \
    using LuaSelf = Class;                                  \
    LUA_FIELD_METHOD(name, name, Get)                       \
    LUA_FIELD_METHOD(name, setter, Set)                     \
    return true;                                            \
  }()
// Each use opens a block with its own LuaLine, so the getter and the setter give two different
// types to lua::Line although they share a name. The numbers are enums because a local class can't
// have static data members. As lua:: is looked up from where the macro is used, it works only
// inside namespace client.
#define LUA_FIELD_METHOD(name, method, theSort)                               \
  {                                                                           \
    struct LuaLine {                                                          \
      static constexpr const char* luaName() { return #name; }                \
      static constexpr auto luaPointer() {                                    \
        return ::client::lua::seenFromObject(&LuaSelf::method);               \
      }                                                                       \
      enum { luaNumber = 1, luaSort = static_cast<int>(lua::Sort::theSort) }; \
      enum { luaAsks = false };                                               \
    };                                                                        \
    lua::Line<LuaLine, LuaSelf>::show();                                      \
  }

// Exposes a free function of the engine as a function of a class, such as
// Client.engine.Quat.lookRotation(way), or for an `Extension` as a method, such as
// place:distance(other). The number tells functions of one name apart.
#define LUA_FUNCTION(Sort, Number, Class, name, function) \
  LUA_FUNCTION_AT(__COUNTER__, Sort, Number, Class, name, function)
// Expands the counter before it is pasted, as for properties. A line number wouldn't do in its
// place: LUA_VECTOR expands to six functions on one line, and their variables would all get the
// same name.
#define LUA_FUNCTION_AT(Count, Sort, Number, Class, name, function) \
  LUA_FUNCTION_AS(Count, Sort, Number, Class, name, function)
// The function must have one exact type, since luaPointer returns it as auto. That is why lambdas
// are passed with a plus, which turns a lambda without captures into a plain function pointer.
// Commas in a lambda's body must stand within parentheses, or the preprocessor takes them for the
// end of an argument.
#define LUA_FUNCTION_AS(Count, theSort, Number, Class, name, function)             \
  [[maybe_unused]] static const bool luaFunction##Count = [] {                     \
    struct LuaLine {                                                               \
      static constexpr const char* luaName() { return #name; }                     \
      static constexpr auto luaPointer() { return function; }                      \
      enum { luaNumber = Number, luaSort = static_cast<int>(lua::Sort::theSort) }; \
      enum { luaAsks = false };                                                    \
    };                                                                             \
    lua::Line<LuaLine, Class>::show();                                             \
    return true;                                                                   \
  }()
// Exposes the functions that every kind of vector has.
#define LUA_VECTOR(Vector)                                                                       \
  LUA_FUNCTION(                                                                                  \
      Extension, 1, Vector, length, +[](const Vector& v) { return engine::length(v); });         \
  LUA_FUNCTION(                                                                                  \
      Extension, 1, Vector, normalized, +[](const Vector& v) { return engine::normalized(v); }); \
  LUA_FUNCTION(                                                                                  \
      Extension, 1, Vector, distance,                                                            \
      +[](const Vector& a, const Vector& b) { return engine::distance(a, b); });                 \
  LUA_FUNCTION(                                                                                  \
      Extension, 1, Vector, dot,                                                                 \
      +[](const Vector& a, const Vector& b) { return engine::dot(a, b); });                      \
  LUA_FUNCTION(                                                                                  \
      Extension, 1, Vector, angle,                                                               \
      +[](const Vector& a, const Vector& b) { return engine::angle(a, b); });                    \
  LUA_FUNCTION(Extension, 1, Vector, lerp, &engine::lerp<Vector>)

namespace client {
namespace {

// Sets a value of a material by the name that it has in the shader.
template <class T>
void setShaderValue(const engine::Ref<engine::Material>& material, const std::string& name,
                    T value) {
  // The value was taken by value, so it can be moved on, which spares a texture's Ref one more
  // count.
  material->set(name, std::move(value));
}
// No argument tells the type, so each use has to name it, as shaderValue<float> does.
template <class T>
T shaderValue(const engine::Ref<engine::Material>& material, const std::string& name) {
  return material->get<T>(name);
}

// Turns the engine's way of filling a path that the caller owns into a plain result, so that the
// rules get the corners as a list and never see a NavigationPath.
std::vector<engine::Vec3> wayBetween(const engine::Vec3& from, const engine::Vec3& to) {
  engine::NavigationPath path;
  engine::Navigation::path(from, to, path);
  // The move is needed: corners is a member of a local variable, and a return moves by itself only
  // whole local variables.
  return std::move(path.corners);
}

}  // namespace

// Of the values from here to Box, only Vec2, Vec3, Quat and Color get functions by the lines
// below. The same four are described at the end of the file.
LUA_VALUE(engine::Vec2);
LUA_VALUE(engine::Vec3);
LUA_VALUE(engine::Vec4);
LUA_VALUE(engine::Vec2i);
LUA_VALUE(engine::Rect);
LUA_VALUE(engine::RectInt);
LUA_VALUE(engine::Quat);
LUA_VALUE(engine::Color);
LUA_VALUE(engine::Color32);
LUA_VALUE(engine::Mat4);
LUA_VALUE(engine::Ray);
LUA_VALUE(engine::Plane);
LUA_VALUE(engine::Box);

// Adds length, normalized, distance, dot, angle and lerp as methods, so the rules write a:dot(b)
// where C++ has engine::dot(a, b). Vec4 and Vec2i don't get them.
LUA_VECTOR(engine::Vec2);
LUA_VECTOR(engine::Vec3);
LUA_FUNCTION(Extension, 1, engine::Vec3, cross, &engine::cross);
// Colours can be blended, but get none of the other functions of vectors, so LUA_VECTOR isn't used
// for them.
LUA_FUNCTION(Extension, 1, engine::Color, lerp, &engine::lerp<engine::Color>);
LUA_FUNCTION(
    Extension, 1, engine::Quat, inverse,
    +[](const engine::Quat& turn) { return engine::inverse(turn); });
// The way back from fromEuler below. This one is a method of a turn, while fromEuler is static,
// since there is no turn yet to call it on.
LUA_FUNCTION(Extension, 1, engine::Quat, eulerAngles, &engine::toEuler);
LUA_FUNCTION(
    Extension, 1, engine::Quat, slerp,
    +[](const engine::Quat& a, const engine::Quat& b, float t) { return engine::slerp(a, b, t); });
// Takes three numbers, not a vector: Client.engine.Quat.fromEuler(0, 90, 0).
LUA_FUNCTION(
    Static, 1, engine::Quat, fromEuler,
    +[](float x, float y, float z) { return engine::fromEuler(x, y, z); });
LUA_FUNCTION(Static, 1, engine::Quat, angleAxis, &engine::angleAxis);
// A function pointer knows nothing of default arguments, so the short form needs a function of its
// own. It gets number 1, and the full form below, which takes all the parameters, number 2 under
// the same name.
LUA_FUNCTION(
    Static, 1, engine::Quat, lookRotation,
    +[](const engine::Vec3& forward) { return engine::lookRotation(forward); });
LUA_FUNCTION(Static, 2, engine::Quat, lookRotation, &engine::lookRotation);

LUA_EXPOSE(engine::Entity, id, name, setName);
// As an Extension, the free function takes the object as its first argument, so the rules write
// object:destroy().
LUA_FUNCTION(Extension, 1, engine::Entity, destroy, &engine::destroy);
LUA_FUNCTION(Extension, 1, engine::SceneObject, keep,
             &engine::keep);  // keeps the object when the scene changes
LUA_EXPOSE(engine::SceneObject, transform, parent, addComponent, find, setActive, active,
           activeInHierarchy, layer, setLayer, tag, setTag);
// An object may well lack a component, and the rules may ask to find out, so a null answer alone
// is no slip.
LUA_FUNCTION(
    Extension, 1, engine::SceneObject, component,
    +[](const Ref<engine::SceneObject>& object, const std::string& className) {
      Ref<engine::Component> found = object->component(className);
      // Only a name that the engine knows no class for is told, which is most likely misspelled.
      // Transform is let through by name, without asking Type::find. Either way the rules get null
      // and go on.
      if (!found && className != "Transform" && !engine::Type::find(className))
        TellSlip("There is no component class " + className);
      return found;
    });
LUA_EXPOSE(engine::Layers, number, bit);
LUA_EXPOSE(engine::Component, object, transform, enabled, setEnabled);
LUA_EXPOSE(engine::Transform, position, setPosition, rotation, setRotation, eulerAngles,
           setEulerAngles, localPosition, setLocalPosition, localScale, setLocalScale, lookAt,
           parent, setParent, childCount, child, find, setAsFirstSibling, setAsLastSibling);
// A class may be exposed in several lines, and each adds its members to those of the others;
// Transform has three.
LUA_EXPOSE(engine::Transform, lossyScale, localRotation, setLocalRotation, localEulerAngles,
           setLocalEulerAngles, forward, setForward, right, up, toWorld, toLocal, directionToWorld,
           directionToLocal, root, isChildOf, siblingIndex, setSiblingIndex);
// Members of transforms that are rectangles of the user interface.
LUA_EXPOSE(engine::Transform, rect);
// From here on, the rules assign, as in place.pivot = middle, and the assignment calls setPivot.
// The position above is different: it is read by position() and changed by setPosition(way).
LUA_PROPERTY(engine::Transform, anchorMin, setAnchorMin);
LUA_PROPERTY(engine::Transform, anchorMax, setAnchorMax);
LUA_PROPERTY(engine::Transform, pivot, setPivot);
LUA_PROPERTY(engine::Transform, offsetMin, setOffsetMin);
LUA_PROPERTY(engine::Transform, offsetMax, setOffsetMax);
LUA_PROPERTY(engine::Transform, anchoredPosition, setAnchoredPosition);
LUA_PROPERTY(engine::Transform, sizeDelta, setSizeDelta);
LUA_EXPOSE(engine::Camera, main, worldToScreen, screenToWorld, screenRay, worldToViewport,
           viewportToWorld, viewportRay, ratio);
// No member is named here, but Lua gets to know the class, and the free ray functions below find a
// place in its table: Client.engine.Collider.rayNearest(ray).
LUA_EXPOSE(engine::Collider);
// What a ray meets first. It has any length and meets all layers, unless these are given.
LUA_FUNCTION(
    Static, 1, engine::Collider, rayNearest,
    +[](const engine::Ray& ray) { return engine::rayNearest(ray); });
// The full form, in which the rules give the length and the layers themselves. It has to keep
// number 2, since the short form holds number 1 under this name.
LUA_FUNCTION(Static, 2, engine::Collider, rayNearest, &engine::rayNearest);
LUA_FUNCTION(
    Static, 1, engine::Collider, rayAll,
    +[](const engine::Ray& ray) { return engine::rayAll(ray); });
// Numbered like rayNearest: the short form is 1, the full one 2.
LUA_FUNCTION(Static, 2, engine::Collider, rayAll, &engine::rayAll);
LUA_EXPOSE(engine::BoxCollider);
LUA_EXPOSE(engine::SphereCollider);
LUA_EXPOSE(engine::Navigation, connects, nearest);
// Goes through wayBetween, since the engine's own function hands out its result through a
// parameter.
LUA_FUNCTION(Static, 1, engine::Navigation, path, &wayBetween);
LUA_EXPOSE(engine::Emitter, play, stop, pause, clear, isPlaying, count);
LUA_EXPOSE(engine::CameraSettings);
LUA_EXPOSE(engine::Light);
LUA_EXPOSE(engine::Renderer, blockNumber, material);
LUA_EXPOSE(engine::MeshRenderer);
LUA_EXPOSE(engine::SkinnedRenderer);
LUA_EXPOSE(engine::LineRenderer);
LUA_EXPOSE(engine::TrailRenderer, clear);
LUA_EXPOSE(engine::Canvas);
LUA_EXPOSE(engine::Graphic, culled);
LUA_EXPOSE(engine::CanvasGroup);
LUA_EXPOSE(engine::ClipArea);
LUA_EXPOSE(engine::CanvasScaler);
LUA_EXPOSE(engine::WorldText);
LUA_EXPOSE(engine::ScrollArea, position, setPosition, stopMovement);
// Each of these properties takes its value through the setter, so whatever the setter does besides
// storing it also happens when the rules assign. The setter is named apart from the getter because
// the two don't always match, as with isOn and setOn.
LUA_PROPERTY(engine::Graphic, color, setColor);
LUA_PROPERTY(engine::Graphic, material, setMaterial);
LUA_PROPERTY(engine::Graphic, alpha, setAlpha);
LUA_PROPERTY(engine::TextView, text, setText);
LUA_PROPERTY(engine::TextView, fontSize, setFontSize);
LUA_PROPERTY(engine::PictureText, text, setText);
LUA_PROPERTY(engine::PictureText, fontSize, setFontSize);
LUA_PROPERTY(engine::PictureText, lineSpacing, setLineSpacing);
LUA_PROPERTY(engine::RawImage, texture, setTexture);
LUA_PROPERTY(engine::RawImage, uvRect, setUvRect);
LUA_PROPERTY(engine::Image, sprite, setSprite);
LUA_PROPERTY(engine::Image, fillAmount, setFillAmount);
// Selectable, RailControl, LayoutGroup and LineGroup have no LUA_EXPOSE line here, and take part
// through their properties alone.
LUA_PROPERTY(engine::Selectable, interactable, setInteractable);
LUA_PROPERTY(engine::Toggle, isOn, setOn);
LUA_PROPERTY(engine::RailControl, value, setValue);
LUA_PROPERTY(engine::Slider, share, setShare);
LUA_PROPERTY(engine::Slider, whole, setWhole);
LUA_PROPERTY(engine::Scrollbar, size, setSize);
LUA_PROPERTY(engine::Dropdown, value, setValue);
LUA_PROPERTY(engine::Dropdown, options, setOptions);
LUA_PROPERTY(engine::InputField, text, setText);
LUA_PROPERTY(engine::LayoutGroup, padding, setPadding);
LUA_PROPERTY(engine::LayoutGroup, align, setAlign);
// The spacing of lines and that of grids are separate methods of separate classes, so each needs
// its own line.
LUA_PROPERTY(engine::LineGroup, spacing, setSpacing);
LUA_PROPERTY(engine::GridGroup, spacing, setSpacing);
LUA_PROPERTY(engine::GridGroup, cellSize, setCellSize);
LUA_PROPERTY(engine::GridGroup, constraintCount, setConstraintCount);
LUA_PROPERTY(engine::LayoutSizes, sizes, setSizes);
LUA_EXPOSE(engine::TextView);
LUA_EXPOSE(engine::PictureText);
LUA_EXPOSE(engine::RawImage);
LUA_EXPOSE(engine::Image, setNativeSize);
LUA_EXPOSE(engine::Button);
LUA_EXPOSE(engine::EventTrigger, add);
LUA_EXPOSE(engine::Toggle);
// The limits are read one by one but changed together by setLimits, so they are methods and not
// properties like share and whole.
LUA_EXPOSE(engine::Slider, min, max, setLimits);
LUA_EXPOSE(engine::Scrollbar);
LUA_EXPOSE(engine::Dropdown, open, close, isOpen);
LUA_EXPOSE(engine::InputField, focused);
LUA_EXPOSE(engine::HorizontalGroup);
LUA_EXPOSE(engine::VerticalGroup);
LUA_EXPOSE(engine::GridGroup);
LUA_EXPOSE(engine::LayoutSizes);
LUA_EXPOSE(engine::ContentFitter, setFit);
LUA_EXPOSE(engine::Animator, hash, play, state, time, speed, setSpeed, setBool, setInt, setFloat,
           getBool, getInt, getFloat, setTrigger, resetTrigger, controller, setController);
LUA_EXPOSE(engine::AnimatorController);
// Tells of a clip that a player doesn't have, and so doesn't play.
static engine::ClipPlayer& withClip(const Ref<engine::ClipPlayer>& player,
                                    const std::string& clip) {
  // An empty name is let through without a word. A name that the player lacks is told, but doesn't
  // stop the call: play, queue and setSpeed still reach the player with it.
  if (!clip.empty() && !player->named(clip)) TellSlip(player->name() + " has no clip " + clip);
  // The reference is good only as long as the caller's Ref holds the player, so it is used at once
  // and not kept.
  return *player;
}
LUA_FUNCTION(
    Extension, 1, engine::ClipPlayer, play,
    +[](const Ref<engine::ClipPlayer>& player, const std::string& clip) {
      // The answer of play is handed on to the rules, while queue and setSpeed below give none.
      return withClip(player, clip).play(clip);
    });
LUA_FUNCTION(
    Extension, 1, engine::ClipPlayer, queue,
    +[](const Ref<engine::ClipPlayer>& player, const std::string& clip) {
      withClip(player, clip).queue(clip);
    });
LUA_FUNCTION(
    Extension, 1, engine::ClipPlayer, setSpeed,
    +[](const Ref<engine::ClipPlayer>& player, const std::string& clip, float speed) {
      withClip(player, clip).setSpeed(clip, speed);
    });
// These go straight to the player, without the check of withClip. So named can be asked whether a
// clip exists, and a missing one is no slip there.
LUA_EXPOSE(engine::ClipPlayer, stop, isPlaying, names, named, length, setSpeedOfAll);
LUA_EXPOSE(engine::CommandBuffer);
LUA_EXPOSE(engine::DrawContext);
LUA_EXPOSE(engine::FrameData);
LUA_EXPOSE(engine::Tween, play, pause, isActive, isPlaying);
LUA_EXPOSE(engine::SpriteAtlas, find);
LUA_EXPOSE(engine::Sprite);
LUA_EXPOSE(engine::Font);
LUA_EXPOSE(engine::AudioSource, play, playOneShot, stop, pause, resume, playing, position,
           setPosition, loudness);
LUA_EXPOSE(engine::VideoPlayer, setClip, setFile, prepare, play, pause, stop, prepared, playing,
           setVolume);
LUA_EXPOSE(engine::JavaObject);
LUA_EXPOSE(engine::JsonNode, parse);
LUA_EXPOSE(engine::Prefs, setFloat, remove, save);
LUA_EXPOSE(engine::Time, now, delta, unscaledNow, unscaledDelta, realNow, frame, scale, setScale);
// Language and version are data of the device, not methods, so a function has to read them. It
// does so at each call and returns a copy: Client.engine.Device.language().
LUA_FUNCTION(
    Static, 1, engine::Device, language, +[] { return engine::device().language; });
LUA_FUNCTION(
    Static, 1, engine::Device, version, +[] { return engine::device().version; });

// Kinds of assets whose memory the rules may ask for.
LUA_EXPOSE(engine::TextAsset, bytes);
// The kinds without members are listed by class alone; the rules can name them and hold such
// objects, but find no methods added here.
LUA_EXPOSE(engine::Template);
LUA_EXPOSE(engine::Texture);
LUA_EXPOSE(engine::RenderTexture);
LUA_EXPOSE(engine::Mesh);
LUA_EXPOSE(engine::AnimationClip);
LUA_EXPOSE(engine::Shader);
LUA_EXPOSE(engine::Material, queue, setQueue);
// Lua can't pick a template's type, so each type gets a name of its own. material:setFloat(name,
// 1) stores a float, whereas setVector takes a Vec4. A setter and its getter must use the same
// type, or the value is read as something else than was written.
LUA_FUNCTION(Extension, 1, engine::Material, setFloat, &setShaderValue<float>);
LUA_FUNCTION(Extension, 1, engine::Material, getFloat, &shaderValue<float>);
LUA_FUNCTION(Extension, 1, engine::Material, setColor, &setShaderValue<engine::Color>);
LUA_FUNCTION(Extension, 1, engine::Material, getColor, &shaderValue<engine::Color>);
LUA_FUNCTION(Extension, 1, engine::Material, setVector, &setShaderValue<engine::Vec4>);
LUA_FUNCTION(Extension, 1, engine::Material, getVector, &shaderValue<engine::Vec4>);
// The texture travels as a Ref, so it is counted while it passes through the call.
LUA_FUNCTION(Extension, 1, engine::Material, setTexture,
             &setShaderValue<engine::Ref<engine::Texture>>);
LUA_FUNCTION(Extension, 1, engine::Material, getTexture,
             &shaderValue<engine::Ref<engine::Texture>>);
LUA_EXPOSE(engine::AudioClip);
LUA_EXPOSE(engine::VideoClip);
LUA_EXPOSE(engine::Mixer, find, fadeTo, volume);
LUA_EXPOSE(engine::Bundle);
LUA_EXPOSE(engine::LightProbes);
LUA_EXPOSE(engine::PipelineAsset);
LUA_EXPOSE(engine::VolumeProfile);

// Settings by which the picture is graded.
LUA_EXPOSE(engine::Volume);
LUA_EXPOSE(engine::Bloom);
LUA_EXPOSE(engine::ColorAdjustments);
LUA_EXPOSE(engine::MotionBlur);
LUA_EXPOSE(engine::ChannelMixer);
LUA_EXPOSE(engine::ColorCurves);
LUA_EXPOSE(engine::LiftGammaGain);
LUA_EXPOSE(engine::ShadowsMidtonesHighlights);
LUA_EXPOSE(engine::SplitToning);
LUA_EXPOSE(engine::Tonemapping);
LUA_EXPOSE(engine::WhiteBalance);

// Functions for samples and tools, which play the part of the device.
LUA_EXPOSE(engine::Input, touches, escapeDown, turnWheel, type);
// How long before the frame a finger has done it may be left out.
LUA_FUNCTION(
    Static, 1, engine::Input, press, +[](const engine::Vec2& place, std::optional<double> ago) {
      return engine::Input::press(place, ago.value_or(0));
    });
// The finger comes first here, since several may be down at once and each moves by itself.
LUA_FUNCTION(
    Static, 1, engine::Input, move,
    +[](int finger, const engine::Vec2& place, std::optional<double> ago) {
      engine::Input::move(finger, place, ago.value_or(0));
    });
LUA_FUNCTION(
    Static, 1, engine::Input, lift,
    +[](int finger, std::optional<double> ago) { engine::Input::lift(finger, ago.value_or(0)); });
LUA_EXPOSE(engine::Loop, lowMemory);
LUA_EXPOSE(engine::Painting, save);  // saves a picture of what the player sees
LUA_EXPOSE(engine::Random, restart, value, insideUnitSphere, direction);
// Both bounds arrive as floats, also when the rules write whole ones such as range(1, 3), so the
// result needn't be a whole number.
LUA_FUNCTION(
    Static, 1, engine::Random, range,
    +[](float a, float b) { return engine::Random::range(a, b); });
LUA_EXPOSE(engine::Sounds, listen, unlisten);
LUA_EXPOSE(engine::Rendering, record);

}  // namespace client

// These lines stand at global scope, after namespace client has closed, so the types need their
// full names.
LUA_DESCRIBE(engine::Object);
LUA_DESCRIBE(engine::Vec2);
LUA_DESCRIBE(engine::Vec3);
LUA_DESCRIBE(engine::Quat);
LUA_DESCRIBE(engine::Color);
