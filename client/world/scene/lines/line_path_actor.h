#pragma once
#include <array>
#include <vector>

#include "client/scene/actor.h"
#include "client/scene/worn.h"
#include "client/world/scene/lines/march_line_type.h"
#include "engine/graphics/renderer.h"

namespace client {

// One march on the world map: a flat ribbon along rounded corners, with a marker at either end. The
// player's own march shows how far it has come. Pooled with its model.
class LinePathActor : public Actor {
 public:
  LinePathActor();

  void Start() override;  // loads the model
  void Enable() override;
  void Disable() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  // The lines of one kind stand below this root. All of them lie as high as the last one
  // that was drawn.
  void SetParentTrans(const Ref<engine::Transform>& root);
  // Draws a march. False when there is nothing to draw. Until the model is there, the drawing
  // waits. `moveSpeed` and `escapleTime`, the seconds already marched, tell how far an own
  // march has come.
  bool DrawLine(int lineType, int64_t uid, const std::vector<engine::Vec2>& pos, float yOffect,
                int arrowType, float scale, float moveSpeed, float escapleTime);

  static inline float speed = 2;  // speed of the pattern on lines that are made from now on
  // What the ribbon's material reads at each corner, by kind.
  std::array<engine::Color, 11> marchLineColor;
  int64_t uid = 0;
  BOOST_DESCRIBE_CLASS(LinePathActor, (Actor), (speed, marchLineColor, uid), (), ())

 private:
  // A part of the model. Its renderer has values of its own.
  struct Part {
    Weak<engine::Transform> place;
    Weak<engine::MeshRenderer> renderer;
    engine::ShaderValues values;

    static Part Find(const Ref<engine::Transform>& model, const std::string& name);
    void Show(bool visible) const;
    // Shows this part of the line over a point of the ground, turned away from the neighbouring
    // point.
    void Mark(engine::Vec2 at, engine::Vec2 neighbour, float height) const;
    void Set(engine::ShaderName name, const engine::ShaderValue& value);
  };

  void TakeModel();
  void ScaleMarkers();
  void Draw();
  void FillMesh();
  void ShowStyle();
  void ShowArrow(int arrowType);
  void ShowProgress();
  void EndProgress();
  void TickArrow(float deltaTime);

  Worn model_;
  Weak<engine::Transform> parent_, root_;
  Part line_, begin_, end_, arrow_;
  Ref<engine::Mesh> mesh_;

  // The present drawing of the march
  std::vector<engine::Vec2> lastDrawPos_;  // points as handed over; none while disabled
  std::vector<engine::Vec2> points_;       // the way with rounded corners
  std::vector<float> travelled_;           // length of the way up to each of its points
  MarchLineType lineType_ = MarchLineType::None;
  int arrowType_ = 0;
  float yOffect_ = 0;
  float scale_ = 1;
  // Width of the ribbon, and of its pattern, before they are scaled.
  float roadWidth_ = 0.27f, tiling_ = 1;
  bool need2DrawLine_ = false;  // draws once the model is there

  // How far an own march has come. Times are in seconds.
  bool showsProgress_ = false;
  float moveSpeed_ = 0;
  float escapeProcessTime_ = 0, pathMoveTotalTime_ = 0;
  float shownFor_ = 0;          // seconds for which the line has shown, over all orders
  double processedAt_ = 0;      // real time at which the progress was worked out last
  float escapeShowTime_ = -1;   // time for which the arrow has been shown; -1: it isn't counted
  float escapeFadeValue_ = -1;  // the arrow fades from 1 down to 0, once that time is over
};

}  // namespace client
