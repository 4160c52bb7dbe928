/*
 * Keeps the footprints of one track type in three lists and draws them in one instanced call. An
 * index means the same footprint in places_, ages_ and alphas_, so whatever adds or removes one
 * must do so in all three. Made reads the settings and starts the load, Spwan adds, Tick fades and
 * sweeps, and Update draws.
 */
#include "client/battle/soldiers/tracks/track_job.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "engine/base/jobs.h"
#include "engine/pipeline/frame_draws.h"

namespace client {
namespace {

constexpr int batch = 256;  // footprints that a worker takes at a time

template <class T>
void MoveLastTo(std::vector<T>& list, size_t place) {
  list[place] = list.back();
  list.pop_back();
}

}  // namespace

TrackJob::TrackJob(TrackType type) : TrackT(type) { LUA_CONSTRUCTOR(TrackJob, type); }

void TrackJob::Made() {
  LUA_METHOD(Made);
  Ref<LuaManager> rules = LuaManager::Instance();
  int type = static_cast<int>(TrackT);
  std::string path = rules->CallLuaStringFunc("GlobalConfig.GetTrackResPath", {type});
  takesNone_ = path.empty();
  if (takesNone_) return;
  scale_ = rules->CallLuaFloatFunc("GlobalConfig.GetTrackScale", {type});
  delay_ = rules->CallLuaFloatFunc("GlobalConfig.GetTrackDelay", {type});
  footPrintMesh_ = GameUtility::CreateQuadeMesh(1, false);
  asset_.LoadUnpaced(path, this, &TrackJob::OnMaterialLoaded);
}

bool TrackJob::OnMaterialLoaded(Ref<engine::Entity> loaded) {
  LUA_METHOD(OnMaterialLoaded, loaded);
  footMat_ = refCast<engine::Material>(loaded);
  takesNone_ = !footMat_;
  if (loaded && takesNone_)
    Logger::LogError("The footprints of type {0} have no material", {TrackT});
  // Spwan already takes footprints while the material loads; they are dropped if none comes.
  if (takesNone_) Clear();
  return !takesNone_;
}

void TrackJob::Spwan(engine::Vec3 position, engine::Quat rotation) {
  LUA_METHOD(Spwan, position, rotation);
  // When the list is full, new footprints are lost, not old ones.
  if (takesNone_ || places_.size() >= MostFootprints) return;
  places_.push_back(engine::moveTurnScale(position, rotation, engine::Vec3::one * scale_));
  ages_.push_back(0);
  alphas_.push_back(1);
}

void TrackJob::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  JobRType == JobRunType::LogicJob ? DoJobs(deltaTime) : DoPrime(deltaTime);
}

void TrackJob::DoPrime(float deltaTime) { LUA_METHOD(DoPrime, deltaTime); }

void TrackJob::DoJobs(float deltaTime) {
  LUA_METHOD(DoJobs, deltaTime);
  if (places_.empty()) return;
  auto fade = [this, deltaTime](int i) {
    ages_[i] += deltaTime;
    // With a delay of 4 and an age of 1 the alpha is 0.75. The comparison comes first, so a delay
    // of 0 never divides.
    alphas_[i] = ages_[i] >= delay_ ? 0 : 1 - ages_[i] / delay_;
  };
  // Each call touches only its own index, and the wait keeps the lists from changing under the
  // workers.
  engine::parallelFor(static_cast<int>(places_.size()), batch, fade).wait();
  lastCheckTime_ += deltaTime;
  if (lastCheckTime_ >= CheckDelay) Sweep();
}

// Removes faded footprints. The last one takes the place of each, and even if it has
// faded, too, it stays until the next time.
void TrackJob::Sweep() {
  LUA_METHOD(Sweep);
  lastCheckTime_ = 0;
  // Alphas {0, 0.5, 0} become {0, 0.5}: the faded last one moves to place 0, and the loop goes on
  // to 1.
  for (size_t i = 0; i < places_.size(); ++i) {
    if (alphas_[i] > 0) continue;
    MoveLastTo(places_, i);
    MoveLastTo(ages_, i);
    MoveLastTo(alphas_, i);
  }
}

void TrackJob::Update() {
  LUA_METHOD(Update);
  Draw();
}

void TrackJob::Draw() {
  LUA_METHOD(Draw);
  if (!footMat_ || places_.empty() || JobRType == JobRunType::Prim) return;
  matBlock_->set("_AlphaScale", alphas_);
  engine::drawInstanced(footPrintMesh_, places_, footMat_, 0, matBlock_);
}

void TrackJob::Clear() {
  LUA_METHOD(Clear);
  places_.clear();
  ages_.clear();
  alphas_.clear();
}

void TrackJob::Destroy() {
  LUA_METHOD(Destroy);
  // From here on Spwan adds nothing.
  takesNone_ = true;
  Clear();
  asset_.Release();
  footMat_ = none;
  footPrintMesh_ = none;
}

float TrackJob::Delay() const { LUA_GET(Delay, delay_); }

}  // namespace client
