// How an army follows the server's paths.
#include <algorithm>

#include "client/battle/armies/larm.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/slips.h"
#include "client/shell/net/game_time_manager.h"
#include "engine/frame/time.h"

namespace client {

using engine::Vec2;
using engine::Vec3;
using State = GameDefine::ArmState;

namespace {

constexpr double perMillisecond = 0.001;

float LengthOf(const std::vector<Vec2>& points) {
  float sum = 0;
  for (size_t i = 1; i < points.size(); ++i) sum += engine::length(points[i] - points[i - 1]);
  return sum;
}

}  // namespace

bool LArm::isWalking() const {
  LUA_METHOD(isWalking);
  return curState == static_cast<int>(State::PRE_WALK) || curState == static_cast<int>(State::WALK);
}

void LArm::Move(const std::vector<Vec2>& points, float speed, double beginTime, double totalTime) {
  LUA_METHOD(Move, points, speed, beginTime, totalTime);
  constexpr float samePoint = 0.1f;
  if (points.empty()) return;
  if (speed < 0) TellSlip("An army can't march with a speed below 0");
  Order order{points, speed, beginTime};
  bool isStop = points.size() == 1 && totalTime <= 0;
  bool marches = isWalking() && !path_.empty();
  // The server repeats an order that the army follows already.
  if (marches && !isStop && order == order_) return MakeUpForSleep();
  order_ = order;
  std::vector<Vec2> way = points;
  if (way.size() == 2 && engine::length(way[1] - way[0]) < samePoint) way.erase(way.begin());
  bool isPoint = way.size() == 1;
  if (isPoint && totalTime <= 0) return ArmyJumpToPos(way[0]);
  if (speed == 0) speed = Speed;  // an order without a speed keeps the present one
  if (speed == 0) {
    if (!isPoint) {
      TellSlip("Some data is missing speed is zero, uid:" + std::to_string(ArmId) +
               ", path count:" + std::to_string(way.size()) + ", will jump to final point");
    }
    return SetCurPosition({way.back().x, GetCurPosition().y, way.back().y}, false);
  }

  bool joins = ConvertToClientPath(way, speed);
  if (path_.size() < 2) return;
  marchBegan_ = engine::Time::realNow();
  serverAhead_ = ServerAhead();
  Speed = speed;
  pathIndex_ = 0;
  beginPassTime_ = 0;
  if (joins) {
    double delay = GameTimeManager::Instance()->GetCurNetWorkDelay();
    double late = (GetArmyServerTime() - beginTime + delay) * perMillisecond;
    beginPassTime_ = std::max(0.0, late);
    WalkTo(CheckPathPoint(0, beginPassTime_));
  }
  if (pathIndex_ + 1 < static_cast<int>(path_.size())) {
    ChangeState(static_cast<int>(State::PRE_WALK));
  }
  TransformDirChangeCallBack();
}

double LArm::ServerAhead() const {
  LUA_METHOD(ServerAhead);
  return GetArmyServerTime() * perMillisecond - engine::Time::realNow();
}

// While a phone sleeps its clock stands still, and so do its armies. Afterwards they
// skip that part of their way.
void LArm::MakeUpForSleep() {
  LUA_METHOD(MakeUpForSleep);
  constexpr double noSleep = 1;  // seconds by which both clocks differ even without sleep
  double slept = ServerAhead() - serverAhead_;
  if (slept <= noSleep) return;
  marchBegan_ -= slept;
  serverAhead_ += slept;
}

// True when the army joins the march on the server's path. An army near the first
// point, but not on it, walks from where it stands, and arrives at the same time.
bool LArm::ConvertToClientPath(const std::vector<Vec2>& points, float& speed) {
  LUA_METHOD(ConvertToClientPath, points, speed);
  Vec3 place = GetCurPosition();
  Vec2 here{place.x, place.z};
  float away = engine::length(points.at(0) - here);
  bool isNear = away >= GameDefine::ArmPathRange.x && away <= GameDefine::ArmPathRange.y;
  std::vector<Vec2> way = points;
  if (isNear && points.size() == 1) {
    way.insert(way.begin(), here);
  } else if (isNear) {
    way[0] = here;
    float length = LengthOf(points), left = LengthOf(way);
    if (length > 0 && left > 0) speed *= left / length;  // at the goal it has arrived already
  }
  path_.clear();
  pathTimes_.clear();
  for (Vec2 point : way) path_.push_back({point.x, place.y, point.y});
  for (size_t i = 1; i < way.size(); ++i) {
    pathTimes_.push_back(engine::length(way[i] - way[i - 1]) / speed);
  }
  return !isNear;
}

// Where the army is after so many seconds of its march.
Vec3 LArm::CheckPathPoint(float deltaTime, double passed) {
  LUA_METHOD(CheckPathPoint, deltaTime, passed);
  if (path_.empty()) return GetCurPosition();
  float height = GetCurPosition().y;
  if (path_.size() == 1) return StepTo(path_[0], deltaTime);
  const int leg = pathIndex_ = CheckPathIndex(passed), legs = static_cast<int>(pathTimes_.size());
  const int faced = std::min(leg, legs - 1);  // a long frame may skip the whole last leg
  FaceTo(path_[faced + 1] - path_[faced]);
  if (leg == legs) {
    Vec3 end = path_.back();
    CheckToIdle();
    return {end.x, height, end.z};
  }
  float share = static_cast<float>(passed / pathTimes_[leg]);
  Vec3 place = engine::lerp(path_[leg], path_[leg + 1], share);
  return {place.x, height, place.z};
}

// The leg on which the army is after so many seconds. Afterwards `passed` holds the
// seconds spent on that leg.
int LArm::CheckPathIndex(double& passed) const {
  LUA_METHOD(CheckPathIndex, passed);
  size_t leg = 0;
  while (leg < pathTimes_.size() && passed >= pathTimes_[leg]) passed -= pathTimes_[leg++];
  return static_cast<int>(leg);
}

Vec3 LArm::StepTo(Vec3 goal, float deltaTime) {
  LUA_METHOD(StepTo, goal, deltaTime);
  Vec3 place = GetCurPosition(), way = goal - place;
  float left = engine::length(way), step = Speed * deltaTime;
  FaceTo(way);
  place = step < left ? place + way * (step / left) : goal;
  if (GameUtility::SqrDistance(place, goal) <= GameDefine::ArmPathRange.x) CheckToIdle();
  return place;
}

void LArm::FaceTo(Vec3 way) {
  LUA_METHOD(FaceTo, way);
  if (engine::normalized(way) != GetCurDir()) SetCurDir(way, true);
}

// Ignores a zero direction, so that an army on the very place of its enemy still looks somewhere.
void LArm::SetCurDir(Vec3 dir, bool isLogic) {
  LUA_METHOD(SetCurDir, dir, isLogic);
  Vec3 direction = engine::normalized(dir);
  if (direction != Vec3()) LActor::SetCurDir(direction, isLogic);
}

void LArm::CheckToIdle() {
  LUA_METHOD(CheckToIdle);
  ChangeState(static_cast<int>(isInFighting ? State::FIGHT : State::IDLE));
  Speed = 0;
  path_.clear();
  pathTimes_.clear();
}

void LArm::ArmyJumpToPos(Vec2 pos) {
  LUA_METHOD(ArmyJumpToPos, pos);
  SetCurPosition({pos.x, GetCurPosition().y, pos.y}, false);
  if (weaponID > 0) Tell(GameDefine::ArmMsg::CHANGEFOLLOWPOS);
  CheckToIdle();
}

Vec3 LArm::GetEndPos() const {
  LUA_METHOD(GetEndPos);
  return path_.empty() ? Vec3() : path_.back();
}

std::vector<Vec3> LArm::CurClientPath() const { LUA_GET(CurClientPath, path_); }

double LArm::GetArmyServerTime() const {
  LUA_METHOD(GetArmyServerTime);
  return GameTimeManager::Instance()->GetServerTime();
}

void LArm::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  LActor::Tick(deltaTime);
  if (isWalking() && !path_.empty()) {
    double passed = engine::Time::realNow() - marchBegan_ + beginPassTime_;
    WalkTo(CheckPathPoint(deltaTime, passed));
  }
}

void LArm::WalkTo(Vec3 place) {
  LUA_METHOD(WalkTo, place);
  LActor::SetCurPosition(place, false);
  LookAgain();
}

void LArm::SetCurPosition(Vec3 pos, bool isLogic) {
  LUA_METHOD(SetCurPosition, pos, isLogic);
  path_.clear();
  pathTimes_.clear();
  LActor::SetCurPosition(pos, isLogic);
  LookAgain();
}

}  // namespace client
