/*
 * Builds a city's ground grid in stages as its assets arrive: first an empty object, then the
 * material and mesh, and last the picture. The wanted size and fade are kept in fields, so calls
 * made while something still loads take effect later. The object and grid are held weakly, so each
 * stage checks that they still exist before it goes on.
 */
#include "client/city/layout/city_ruler.h"

#include "client/assets/res_manager.h"
#include "client/castles/guide_manager.h"
#include "client/core/game_define.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Transform;

void CityRuler::Lay(const Ref<Transform>& above, int cells, bool fadesIn) {
  LUA_METHOD(Lay, above, cells, fadesIn);
  cells_ = cells;
  fadesIn_ = fadesIn;
  Ref<SceneObject> object = engine::createObject("cityRuler", above ? above->object() : none);
  // Simply replaces the former handle, so a ruler that already lies must be taken away first or it
  // can't be reached any more.
  object_ = object;
  Ref<Transform> place = object->transform();
  place->setLocalEulerAngles({90, 0, 0});
  place->setLocalPosition(GameDefine::CITY_OFFSET_View +
                          engine::Vec3{0, GameDefine::City_Build_Y, 0});
  place->setLocalScale({4, 4, 4});
  object->add<engine::MeshRenderer>();
  // The number of cells stays the same; the mesh is built anew because the guide decides which of
  // them show.
  GuideManager::Instance()->OnOutAreaChange.add({this, [this] { Resize(cells_); }});
  ResManager::Instance()->AsynLoadShader("Unlit/GPU_Transparent_color", {this, &CityRuler::Draw});
}

void CityRuler::Draw(Ref<engine::Shader> shader) {
  LUA_METHOD(Draw, shader);
  // A shader that didn't load leaves nothing to draw, so the empty object is removed as well.
  if (!object_ || !shader) return TakeAway();
  auto material = New<engine::Material>(shader);
  material->set("_Cull", 2.0f);  // hidden cells turn their backs to the player
  object_->get<engine::MeshRenderer>()->setSharedMaterial(material);
  Ref<CreateCityGrid> grid = object_->add<CreateCityGrid>();
  grid->SetMeshWith(cells_);
  grid_ = grid;
  picture_.Load("models/textures/buildingruler", this, &CityRuler::Paint);
}

bool CityRuler::Paint(const Ref<engine::Texture>& picture) {
  LUA_METHOD(Paint, picture);
  if (!grid_ || !picture) return false;
  grid_->object()->get<engine::MeshRenderer>()->material()->setMainTexture(picture);
  // The fade waits for the picture; a FadeOut in the meantime has cleared the flag and prevents
  // it.
  if (fadesIn_) grid_->MeshFadeIn(false);
  return true;
}

bool CityRuler::IsThere() const {
  LUA_METHOD(IsThere);
  return static_cast<bool>(grid_);
}

void CityRuler::Resize(int cells) {
  LUA_METHOD(Resize, cells);
  cells_ = cells;
  if (grid_) grid_->SetMeshWith(cells);
}

void CityRuler::FadeIn(bool immediate) {
  LUA_METHOD(FadeIn, immediate);
  fadesIn_ = true;
  if (!grid_) return;
  grid_->SetMeshWith(cells_);  // the rules may have changed where the grid has no cells
  auto picture = grid_->object()->get<engine::MeshRenderer>()->material()->mainTexture();
  // Without a picture nothing fades yet: Paint does it later, then never immediately, as the
  // argument isn't kept.
  if (picture) grid_->MeshFadeIn(immediate);
}

void CityRuler::FadeOut(bool immediate) {
  LUA_METHOD(FadeOut, immediate);
  fadesIn_ = false;
  if (grid_) grid_->MeshFadeOUt(immediate);
}

void CityRuler::SetVisible(bool visible) {
  LUA_METHOD(SetVisible, visible);
  // Not remembered: a call before Lay has no effect. The renderer exists before the shader
  // arrives, so hiding works while loading.
  if (object_) object_->get<engine::MeshRenderer>()->setEnabled(visible);
}

void CityRuler::TakeAway() {
  LUA_METHOD(TakeAway);
  picture_.Release();
  engine::destroy(object_.lock());
}

}  // namespace client
