/*
 * Stretches a line to a given length and passes its progress to the material; without a renderer
 * or material only the scale changes.
 */
#include "client/shooter/content/process_line.h"

#include "engine/base/record.h"
#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {

void ProcessLine::SetLineData(float length, float process) {
  LUA_METHOD(SetLineData, length, process);
  transform()->setLocalScale({length, 1, 0.5f});
  auto renderer = object()->get<engine::Renderer>();
  auto material = renderer ? renderer->material() : none;
  if (!material) return;
  // With accuracy 2, a length of 5 gives 10 patterns.
  material->setMainTextureScale({accuracy * length, 1});
  material->set("_Progress", process);
}

REGISTER_TYPE(ProcessLine);

}  // namespace client::Vorn::ShootingGame
