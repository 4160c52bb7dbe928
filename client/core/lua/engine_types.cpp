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
#include "engine/math/math.h"
#include "engine/media/audio_source.h"
#include "engine/media/sounds.h"
#include "engine/motion/animation.h"
#include "engine/motion/emitter.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/raw_image.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"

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
           parent, childCount, child, find);
LUA_EXPOSE(engine::Camera, worldToScreen, screenToWorld, screenRay);
LUA_EXPOSE(engine::Emitter, play, stop, pause, clear, isPlaying, count);
LUA_EXPOSE(engine::CameraSettings);
LUA_EXPOSE(engine::Volume);
LUA_EXPOSE(engine::VolumeProfile);
LUA_EXPOSE(engine::ColorAdjustments);
LUA_EXPOSE(engine::Light);
LUA_EXPOSE(engine::Renderer);
LUA_EXPOSE(engine::Canvas);
LUA_EXPOSE(engine::Graphic, culled);
LUA_EXPOSE(engine::TextView);
LUA_EXPOSE(engine::WorldText);
LUA_EXPOSE(engine::RawImage);
LUA_EXPOSE(engine::ScrollArea, position);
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
LUA_EXPOSE(engine::Mixer, find, fadeTo, volume);
LUA_EXPOSE(engine::Bundle);

// For samples and tools, which play the device.
LUA_EXPOSE(engine::Input, press, move, lift);
LUA_EXPOSE(engine::Loop, lowMemory);
LUA_EXPOSE(engine::Sounds, listen, unlisten);
LUA_EXPOSE(engine::Rendering, record);

}  // namespace client
