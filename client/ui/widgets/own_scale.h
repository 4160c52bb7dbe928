#pragma once
#include "engine/motion/tween.h"

namespace client {

// The scale that tweens, fingers and cameras give a rectangle of the screen. When a text has shrunk
// to fit its room, that scale comes on top of this one.
engine::Vec3 OwnScale(const engine::Transform& place);
void SetOwnScale(engine::Transform& place, const engine::Vec3& scale);
engine::Ref<engine::Tween> OwnScaleTo(const engine::Ref<engine::Transform>& place,
                                      const engine::Vec3& scale, float seconds);

}  // namespace client
