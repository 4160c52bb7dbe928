/*
 * Draws one march as a flat mesh along rounded corners and puts markers at both ends and an arrow
 * over the last point. DrawLine stores the order and draws at once if the model is there;
 * otherwise TakeModel draws it when the model comes. Draw fills the mesh first, then places and
 * colours the parts. Tick afterwards moves the progress and the arrow's time on. Disable wipes
 * what belongs to the one march, since the actor and its model serve again.
 */
#include "client/world/scene/lines/line_path_actor.h"

#include <algorithm>
#include <ranges>

#include "client/core/game_define.h"
#include "client/core/game_utility/bezier.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/frame/time.h"

namespace client {

using engine::Color;
using engine::ShaderName;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float height = 0.06f;
constexpr float cornerDistance = 1, cornerSteps = 3;
// How lines and arrows fade at either end of a march.
constexpr float fadeTime = 0.6f, arrowTime = 1.6f, arrowFadeSpeed = 2;

// The length of the way that the army goes, which doesn't round the corners.
float Length(const std::vector<Vec2>& way) {
  float length = 0;
  for (size_t i = 1; i < way.size(); ++i) length += engine::distance(way[i - 1], way[i]);
  return length;
}

// The first point of a way that lies elsewhere than its beginning, which may come several times.
Vec2 NextOf(const auto& way) {
  // For (1,1), (1,1), (4,1) this gives (4,1). If all points are the same, it gives that point
  // itself.
  auto next = std::ranges::find_if(way, [&](Vec2 point) { return point != way.front(); });
  return next == way.end() ? way.front() : *next;
}

const ShaderName alphaName = "_Alpha", progressName = "_Progress", colorName = "_Color";

}  // namespace

// The row's place is the number of the MarchLineType, so a new kind needs its row at the same
// place. FillMesh multiplies the fourth value by the length of the line.
LinePathActor::LinePathActor()
    : marchLineColor{{{0, 0, 0, 1},
                      {0, 0, speed, 2},
                      {1, 1, speed, 3.5f},
                      {0, 1, speed, 3.5f},
                      {2, 1, speed, 3.5f},
                      {3, 1, speed, 3.5f},
                      {2, 1, speed, 3.5f},
                      {0, 2, speed * 0.5f, 1},
                      {2, 2, speed * 0.5f, 1},
                      {2, 2, speed * 0.5f, 1},
                      {3, 2, speed * 0.5f, 1}}} {
  LUA_CONSTRUCTOR(LinePathActor);
}

// If the model has no such child, both references stay empty, and Show and Mark do nothing.
LinePathActor::Part LinePathActor::Part::Find(const Ref<Transform>& model,
                                              const std::string& name) {
  Ref<Transform> place = UIHelper::FindChild(name, model);
  return {place, place ? place->object()->inChildren<engine::MeshRenderer>(true) : none, {}};
}
void LinePathActor::Part::Show(bool visible) const {
  if (place) place->object()->setActive(visible);
}
// The angle has no sign, so the sign of `away.z` tells which way to turn. For a point at (0,0)
// with its neighbour at (0,5), `away` is (0,0,-1), and the turn is a positive quarter.
void LinePathActor::Part::Mark(Vec2 at, Vec2 neighbour, float height) const {
  if (!place) return;
  Vec3 away = engine::normalized(Vec3{at.x - neighbour.x, 0, at.y - neighbour.y});
  float turn = engine::angle(away, Vec3::right);
  place->setPosition({at.x, height, at.y});
  place->setLocalRotation(engine::angleAxis(away.z < 0 ? turn : -turn, Vec3::up));
  Show(true);
}
// The values are kept and handed over as one block, so setting one name doesn't lose the others.
void LinePathActor::Part::Set(ShaderName name, const engine::ShaderValue& value) {
  values.set(name, value);
  if (renderer) renderer->setBlock(values);
}

// Model of the line

void LinePathActor::SetParentTrans(const Ref<Transform>& root) {
  // Must come before Start, which hands this parent to the model.
  LUA_METHOD(SetParentTrans, root);
  parent_ = root;
}

void LinePathActor::Start() {
  LUA_METHOD(Start);
  Actor::Start();
  model_.Wear(GameDefine::linePathResStr, parent_, this, &LinePathActor::TakeModel);
}

void LinePathActor::TakeModel() {
  LUA_METHOD(TakeModel);
  root_ = model_.Model()->transform();
  root_->setLocalPosition({});
  line_ = Part::Find(root_, "line");
  begin_ = Part::Find(root_, " lineBeginRoot");
  end_ = Part::Find(root_, "lineendRoot");
  arrow_ = Part::Find(root_, "effect_ui_daoda");
  arrow_.Show(false);
  ScaleMarkers();
  // DrawLine was called before the model had come, and left its order in the members.
  if (need2DrawLine_) Draw();
  // The actor may have been disabled during loading, when there were no parts to hide yet.
  if (!IsEnable()) Disable();
}

// The ribbon is left out, because FillMesh works the scale into its corners.
void LinePathActor::ScaleMarkers() {
  LUA_METHOD(ScaleMarkers);
  for (const Part* marker : {&begin_, &arrow_, &end_}) {
    if (marker->place) marker->place->setLocalScale(Vec3::one * scale_);
  }
}

void LinePathActor::Enable() {
  LUA_METHOD(Enable);
  Actor::Enable();
  // The arrow isn't shown here; ShowArrow decides about it at each drawing.
  for (const Part* part : {&line_, &begin_, &end_}) part->Show(true);
}

void LinePathActor::Disable() {
  LUA_METHOD(Disable);
  Actor::Disable();
  // Puts alpha and progress back in the shader values, which stay with the model for its next
  // march.
  EndProgress();
  for (const Part* part : {&line_, &begin_, &end_, &arrow_}) part->Show(false);
  need2DrawLine_ = false;
  lastDrawPos_.clear();  // else the next preview over the same points wouldn't be drawn
}

void LinePathActor::Destroy() {
  LUA_METHOD(Destroy);
  Actor::Destroy();
  model_.TakeOff();
  mesh_ = none;
}

// Drawing of the march

bool LinePathActor::DrawLine(int lineType, int64_t uid, const std::vector<Vec2>& pos, float yOffect,
                             int arrowType, float scale, float moveSpeed, float escapleTime) {
  LUA_METHOD(DrawLine, lineType, uid, pos, yOffect, arrowType, scale, moveSpeed, escapleTime);
  // Kinds serve as index into the 11 rows of marchLineColor, so a number such as 11 or -1 becomes
  // None.
  bool isKnown = lineType >= 0 && lineType < std::ssize(marchLineColor);
  auto kind = isKnown ? static_cast<MarchLineType>(lineType) : MarchLineType::None;
  if (kind == MarchLineType::PreLookLine && mesh_ && pos == lastDrawPos_) return true;
  // A speed above zero is also what lets FillMesh divide by it.
  bool marches = kind == MarchLineType::SelfMarchLine && moveSpeed > 0;
  // Has to run before `showsProgress_` is overwritten, whose old value tells it whether shader
  // values must be put back.
  if (!marches) EndProgress();
  showsProgress_ = marches;
  // After the last march the line has faded out, and fades in anew.
  if (escapeProcessTime_ >= pathMoveTotalTime_) shownFor_ = 0;
  // The time of the order before is overwritten only now, as the comparison above still needs it.
  escapeProcessTime_ = std::max(0.0f, escapleTime);
  // Time spent waiting for the model counts as marching: with 3 seconds already marched and a
  // model that comes 2 seconds later, the first picture shows 5.
  processedAt_ = engine::Time::realNow();
  moveSpeed_ = moveSpeed;
  scale_ = scale;
  points_ = Bezier::EvaluateQuadPath(pos, cornerDistance, cornerSteps);
  // A ribbon needs at least one stretch between two points. On false the manager deletes the path,
  // and Disable then clears what has been set so far.
  if (points_.size() < 2) return false;
  this->uid = uid;
  lineType_ = kind;
  arrowType_ = arrowType;
  yOffect_ = yOffect;
  if (parent_) {
    Vec3 place = parent_->position();
    parent_->setPosition({place.x, yOffect, place.z});
  }
  lastDrawPos_ = pos;
  need2DrawLine_ = !root_;
  if (!root_) return true;
  ScaleMarkers();
  Draw();
  return true;
}

// The order matters: FillMesh works out the total time that ShowProgress divides by, and the end
// marker must stand before ShowArrow copies its position.
void LinePathActor::Draw() {
  LUA_METHOD(Draw);
  need2DrawLine_ = false;
  line_.Show(true);
  FillMesh();
  // Markers are placed in world space, so they add the height that the ribbon gets from its
  // parent.
  begin_.Mark(lastDrawPos_.front(), NextOf(lastDrawPos_), height + yOffect_);
  end_.Mark(lastDrawPos_.back(), NextOf(lastDrawPos_ | std::views::reverse), height + yOffect_);
  ShowStyle();
  ShowArrow(arrowType_);
  if (showsProgress_) ShowProgress();  // the line fades in from its first picture on
}

// Fills the ribbon's mesh: two corners for each point, one on either side. What the last drawing
// left is overwritten in place.
void LinePathActor::FillMesh() {
  LUA_METHOD(FillMesh);
  size_t count = points_.size();
  float length = 0;
  travelled_.assign(count, 0);
  for (size_t i = 1; i < count; ++i) {
    // For (0,0), (3,4), (3,10) the sums are 0, 5 and 11.
    travelled_[i] = length += engine::distance(points_[i - 1], points_[i]);
  }
  // Uses the points as handed over, not the rounded ones: 30 units at speed 2 take 15 seconds.
  if (showsProgress_) pathMoveTotalTime_ = Length(lastDrawPos_) / moveSpeed_;

  if (!mesh_) mesh_ = New<engine::Mesh>();
  engine::Mesh& mesh = *mesh_;
  Color color = marchLineColor[static_cast<size_t>(lineType_)];
  // The uv runs from 0 to 1 whatever the length, so the length reaches the material through this
  // value. A length of 10 with a row value of 3.5 gives 35, and at scale 2 it gives 17.5.
  color.a *= engine::divide(length / tiling_, scale_);
  mesh.colors.assign(count * 2, color);
  mesh.vertices.resize(count * 2);
  mesh.uv.resize(count * 2);
  float side = roadWidth_ * 0.5f * scale_;
  Vec2 before;
  for (size_t i = 0; i < count; ++i) {
    Vec2 point = points_[i];
    Vec2 after = i + 1 < count ? points_[i + 1] - point : Vec2();
    // A corner takes the direction of both its stretches together, while the first and last point
    // have only one. Along +x with a half width of 0.135, the two corners lie 0.135 to either side
    // in z.
    Vec2 ahead = engine::normalized(before + after) * side;
    before = after;
    mesh.vertices[2 * i] = {point.x - ahead.y, height, point.y + ahead.x};
    mesh.vertices[2 * i + 1] = {point.x + ahead.y, height, point.y - ahead.x};
    float part = scale_ == 0 ? 0 : engine::divide(travelled_[i], length);
    mesh.uv[2 * i] = {part, 0, 0, 0};
    mesh.uv[2 * i + 1] = {part, 1, 0, 0};
  }

  size_t corner = mesh.triangles.size();  // triangles of a shorter line are the same
  // Six indices for each stretch. Going from 3 points to 5, the list grows from 12 to 24, and only
  // the new ones are filled in.
  mesh.triangles.resize((count - 1) * 6);
  for (; corner < mesh.triangles.size(); corner += 6) {
    // Each stretch adds two vertices but six indices, so index 6 belongs to vertex 2, and the
    // triangles are 2, 4, 3 and 3, 4, 5.
    int first = static_cast<int>(corner / 3);
    int* to = &mesh.triangles[corner];
    for (int offset : {0, 2, 1, 1, 2, 3}) *to++ = first + offset;
  }
  if (line_.renderer) line_.renderer->mesh = mesh_;
}

void LinePathActor::ShowStyle() {
  LUA_METHOD(ShowStyle);
  using Kind = MarchLineType;
  Color begin = Color::white;
  if (lineType_ == Kind::SelfMarchLine) begin = {0.71f, 0.71f, 0.71f, 1};
  if (lineType_ == Kind::UnionMarchLine || lineType_ == Kind::DirectUnionMarchLine) {
    begin = {0.2f, 0.8f, 1, 1};
  }
  if (lineType_ == Kind::OtherAttackMarchLine || lineType_ == Kind::RedDirectMarchLine) {
    begin = {1, 0, 0, 1};
  }
  if (lineType_ == Kind::LeagueMarchLine || lineType_ == Kind::DirectLeagueMarchLine) {
    begin = {0.2f, 0.4f, 1, 1};
  }
  Color end = lineType_ == Kind::SelfMarchLine ? Color{0.15294f, 0.6549f, 0.4078f, 1} : begin;
  bool isPreview = lineType_ == Kind::PreLookLine;
  begin_.Set(colorName, begin);
  end_.Set(colorName, end);
  // Relies on the order of the enum: the kinds from WhiteDirectMarchLine on have no marker at
  // their beginning.
  begin_.Show(lineType_ < Kind::WhiteDirectMarchLine);
  end_.Show(!isPreview);
  line_.Set("_pathLineCompare", isPreview ? 0 : 4);
}

// GreenArrow starts the time that TickArrow counts, and None hides the arrow. Any other number
// only moves it to the end marker.
void LinePathActor::ShowArrow(int arrowType) {
  LUA_METHOD(ShowArrow, arrowType);
  if (arrowType == static_cast<int>(LineArrowType::None)) arrow_.Show(false);
  if (arrowType == static_cast<int>(LineArrowType::GreenArrow)) {
    arrow_.Show(false);  // the arrow's effect begins anew
    arrow_.Show(true);
    escapeShowTime_ = 0;
  }
  if (arrow_.place && end_.place) arrow_.place->setPosition(end_.place->position());
}

// Progress of the march, and the arrow at its end

void LinePathActor::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Actor::Tick(deltaTime);
  if (showsProgress_) ShowProgress();
  TickArrow(deltaTime);
}

// The army marches on during a break, and may arrive late: its line has faded then.
void LinePathActor::ShowProgress() {
  LUA_METHOD(ShowProgress);
  double now = engine::Time::realNow();
  // Takes real time since the last call instead of the frame's delta, so that no time is lost when
  // ticks are missed.
  auto passed = static_cast<float>(now - std::exchange(processedAt_, now));
  float time = escapeProcessTime_ += passed;
  float seen = std::max(time, shownFor_ += passed);  // a new order doesn't fade in again
  float left = std::max(0.0f, pathMoveTotalTime_ - time);
  // Still zero while the model is awaited. The clocks above have moved on all the same, so the
  // first drawing catches up.
  if (pathMoveTotalTime_ == 0) return;
  // In a march of 10 seconds, alpha is 0.5 after 0.3 seconds, 1 in the middle and again 0.5 at
  // 9.7. After arrival it stays 0.
  float alpha = seen <= fadeTime ? seen / fadeTime : left <= fadeTime ? left / fadeTime : 1;
  // Only stored here; setting alpha in the next line hands both values to the line's renderer.
  line_.values.set(progressName, time / pathMoveTotalTime_);
  for (Part* part : {&line_, &begin_, &end_}) part->Set(alphaName, alpha);
}

// Zeroing the times lets the next own march fade in. Shader values are touched only if progress
// was showing.
void LinePathActor::EndProgress() {
  LUA_METHOD(EndProgress);
  pathMoveTotalTime_ = shownFor_ = 0;
  if (!std::exchange(showsProgress_, false)) return;
  line_.Set(progressName, 0.0f);
  for (Part* part : {&line_, &begin_, &end_}) part->Set(alphaName, 1.0f);
}

void LinePathActor::TickArrow(float deltaTime) {
  LUA_METHOD(TickArrow, deltaTime);
  // Two counts follow each other, and -1 means that one isn't running. The arrow stands for 1.6
  // seconds, then the second count falls from 1 at 2 per second, so it is hidden after about 2.1
  // seconds.
  if (escapeShowTime_ != -1) {
    escapeShowTime_ += deltaTime;
    if (escapeShowTime_ < arrowTime) return;
    escapeShowTime_ = -1;
    escapeFadeValue_ = 1;
  } else if (escapeFadeValue_ != -1) {
    escapeFadeValue_ -= arrowFadeSpeed * deltaTime;
    if (escapeFadeValue_ > 0) return;
    escapeFadeValue_ = -1;
    ShowArrow(static_cast<int>(LineArrowType::None));
  }
}

}  // namespace client
