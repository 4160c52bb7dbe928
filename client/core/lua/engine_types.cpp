// What Lua sees of the engine layer, which itself knows nothing of Lua.
#include "client/core/lua/lua.h"
#include "engine/assets/bundle.h"
#include "engine/assets/template.h"
#include "engine/base/entity.h"
#include "engine/base/json_node.h"
#include "engine/device/bridge.h"
#include "engine/device/prefs.h"
#include "engine/frame/input.h"
#include "engine/frame/loop.h"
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
#include "engine/pipeline/draw_context.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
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

// A value that the engine's class gives and takes by methods, and Lua reads and writes like a field.
#define LUA_FIELD(Class, name, setter) LUA_FIELD_AT(__COUNTER__, Class, name, setter)
#define LUA_FIELD_AT(Count, Class, name, setter) LUA_FIELD_AS(Count, Class, name, setter)
#define LUA_FIELD_AS(Count, Class, name, setter)            \
  [[maybe_unused]] static const bool luaField##Count = [] { \
    using LuaSelf = Class;                                  \
    LUA_FIELD_METHOD(name, name, Get)                       \
    LUA_FIELD_METHOD(name, setter, Set)                     \
    return true;                                            \
  }()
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

namespace client {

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

LUA_EXPOSE(engine::Entity, id, name, setName);
LUA_EXPOSE(engine::SceneObject, transform, parent, addComponent, component, find, setActive, active,
           activeInHierarchy, layer, setLayer);
LUA_EXPOSE(engine::Component, object, transform, enabled, setEnabled);
LUA_EXPOSE(engine::Transform, position, setPosition, rotation, setRotation, eulerAngles,
           setEulerAngles, localPosition, setLocalPosition, localScale, setLocalScale, lookAt,
           parent, setParent, childCount, child, find, setAsFirstSibling, setAsLastSibling);
// Of rectangles.
LUA_FIELD(engine::Transform, anchoredPosition, setAnchoredPosition);
LUA_FIELD(engine::Transform, sizeDelta, setSizeDelta);
LUA_EXPOSE(engine::Camera, worldToScreen, screenToWorld, screenRay);
LUA_EXPOSE(engine::Emitter, play, stop, pause, clear, isPlaying, count);
LUA_EXPOSE(engine::CameraSettings);
LUA_EXPOSE(engine::Light);
LUA_EXPOSE(engine::Renderer, blockNumber);
LUA_EXPOSE(engine::MeshRenderer);
LUA_EXPOSE(engine::SkinnedRenderer);
LUA_EXPOSE(engine::LineRenderer);
LUA_EXPOSE(engine::Canvas);
LUA_EXPOSE(engine::Graphic, culled);
LUA_EXPOSE(engine::CanvasGroup);
LUA_EXPOSE(engine::ClipArea);
LUA_EXPOSE(engine::CanvasScaler);
LUA_EXPOSE(engine::WorldText);
LUA_EXPOSE(engine::ScrollArea, position, setPosition, stopMovement);
LUA_FIELD(engine::Graphic, color, setColor);
LUA_FIELD(engine::Graphic, material, setMaterial);
LUA_FIELD(engine::Graphic, alpha, setAlpha);
LUA_FIELD(engine::TextView, text, setText);
LUA_FIELD(engine::TextView, fontSize, setFontSize);
LUA_FIELD(engine::PictureText, text, setText);
LUA_FIELD(engine::PictureText, fontSize, setFontSize);
LUA_FIELD(engine::PictureText, lineSpacing, setLineSpacing);
LUA_FIELD(engine::RawImage, texture, setTexture);
LUA_FIELD(engine::RawImage, uvRect, setUvRect);
LUA_FIELD(engine::Image, sprite, setSprite);
LUA_FIELD(engine::Image, fillAmount, setFillAmount);
LUA_FIELD(engine::Selectable, interactable, setInteractable);
LUA_FIELD(engine::Toggle, isOn, setOn);
LUA_FIELD(engine::Slider, value, setValue);
LUA_FIELD(engine::Scrollbar, value, setValue);
LUA_FIELD(engine::Dropdown, value, setValue);
LUA_FIELD(engine::Dropdown, options, setOptions);
LUA_FIELD(engine::InputField, text, setText);
LUA_EXPOSE(engine::TextView);
LUA_EXPOSE(engine::PictureText);
LUA_EXPOSE(engine::RawImage);
LUA_EXPOSE(engine::Image, setNativeSize);
LUA_EXPOSE(engine::Button);
LUA_EXPOSE(engine::Toggle);
LUA_EXPOSE(engine::Slider, min, max, setLimits);
LUA_EXPOSE(engine::Scrollbar);
LUA_EXPOSE(engine::Dropdown, open, close);
LUA_EXPOSE(engine::InputField);
LUA_EXPOSE(engine::Animator, hash, play, setSpeed);
LUA_EXPOSE(engine::AnimatorController);
LUA_EXPOSE(engine::CommandBuffer);
LUA_EXPOSE(engine::DrawContext);
LUA_EXPOSE(engine::FrameData);
LUA_EXPOSE(engine::Tween, play, pause, isActive, isPlaying);
LUA_EXPOSE(engine::SpriteAtlas, find);
LUA_EXPOSE(engine::Sprite);
LUA_EXPOSE(engine::Font);
LUA_EXPOSE(engine::AudioSource, play, playOneShot, stop, pause, resume, playing, position,
           setPosition, loudness);
LUA_EXPOSE(engine::JavaObject);
LUA_EXPOSE(engine::JsonNode, parse);
LUA_EXPOSE(engine::Prefs, setFloat, remove, save);

// Kinds of assets, whose memory the rules may ask for.
LUA_EXPOSE(engine::TextAsset, bytes);
LUA_EXPOSE(engine::Template);
LUA_EXPOSE(engine::Texture);
LUA_EXPOSE(engine::RenderTexture);
LUA_EXPOSE(engine::Mesh);
LUA_EXPOSE(engine::AnimationClip);
LUA_EXPOSE(engine::Shader);
LUA_EXPOSE(engine::Material);
LUA_EXPOSE(engine::AudioClip);
LUA_EXPOSE(engine::VideoClip);
LUA_EXPOSE(engine::Mixer, find, fadeTo, volume);
LUA_EXPOSE(engine::Bundle);
LUA_EXPOSE(engine::LightProbes);
LUA_EXPOSE(engine::PipelineAsset);
LUA_EXPOSE(engine::VolumeProfile);

// How the picture is graded.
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

// For samples and tools, which play the device.
LUA_EXPOSE(engine::Input, press, move, lift, turnWheel, type);
LUA_EXPOSE(engine::Loop, lowMemory);
LUA_EXPOSE(engine::Random, restart, value);
LUA_EXPOSE(engine::Sounds, listen, unlisten);
LUA_EXPOSE(engine::Rendering, record);

}  // namespace client

LUA_DESCRIBE(engine::Object);
LUA_DESCRIBE(engine::Vec2);
LUA_DESCRIBE(engine::Vec3);
LUA_DESCRIBE(engine::Quat);
LUA_DESCRIBE(engine::Color);
