#pragma once
#include "client/assets/held_asset.h"
#include "client/city/layout/create_city_grid.h"

namespace client {

// Lays the grid on the ground of one city. Its parts load; until then it is invisible.
class CityRuler : public Object {
 public:
  // Lays the grid for a city of that many cells along a side, below the parent of the
  // city's object.
  void Lay(const Ref<engine::Transform>& above, int cells, bool fadesIn);
  bool IsThere() const;  // whether all but the grid's picture has loaded
  void Resize(int cells);
  void FadeIn(bool immediate);
  void FadeOut(bool immediate);  // a grid that isn't there yet won't fade in
  void SetVisible(bool visible);
  void TakeAway();
  BOOST_DESCRIBE_CLASS(CityRuler, (Object), (), (), ())

 private:
  void Draw(Ref<engine::Shader> shader);
  bool Paint(const Ref<engine::Texture>& picture);

  Weak<engine::SceneObject> object_;
  Weak<CreateCityGrid> grid_;
  HeldAsset picture_;
  int cells_ = 0;
  bool fadesIn_ = false;  // fade in as soon as the grid has its picture
};

}  // namespace client
