/*
 * Plays sounds on a grid of tiles, with one shared source actor for each tile, and persistent
 * sounds that have an actor of their own. Start asks the rules for tile size, mixers and groups
 * and loads the template from which the sources are cloned; without it no source is made.
 * SpwanEffectAudio only queues a request under its clip's path, and Tick plays what is ready, up
 * to a limit for each clip and frame. Tick then lets go of tiles and sounds whose time is over,
 * while persistent ones stay until they are released or Destroy runs.
 */
#include "client/presentation/sound/effect_audio_manager.h"

#include <cmath>

#include "client/assets/asset_reference.h"
#include "client/assets/awaited_assets.h"
#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/run_here.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/assets/template.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Time;

namespace {

constexpr float defaultTileSize = 100;
constexpr float columnsElsewhere = 1000;  // columns of tiles when no world tells its size

}  // namespace

void EffectAudioManager::Start() {
  LUA_METHOD(Start);
  // Start may run again: the root is kept, while the template is let go below and loaded anew.
  if (!root_) root_ = engine::createObject("AudioSourceRoot")->transform();
  Ref<LuaManager> rules = LuaManager::Instance();
  std::string path = rules->CallLuaStringFunc("GetDefineAudioPath");
  float size = rules->CallLuaFloatFunc("GlobalConfig.GetAudioSouceTileSize");
  // Positions are divided by the size, so 0 or less is replaced.
  audioTileSize_ = size > 0 ? size : defaultTileSize;
  // War gets a mixer but no group name, so its sounds use the group named after their clip.
  mixerPaths_[AudioGroup::War] = rules->CallLuaStringFunc("GlobalConfig.GetWarMixer");
  mixerPaths_[AudioGroup::March] = rules->CallLuaStringFunc("GlobalConfig.GetMarchMixer");
  groupNames_[AudioGroup::March] = rules->CallLuaStringFunc("GlobalConfig.GetMarchMixerGroupName");
  mixerPaths_[AudioGroup::Skill] = rules->CallLuaStringFunc("GlobalConfig.GetSkillMixer");
  groupNames_[AudioGroup::Skill] = rules->CallLuaStringFunc("GlobalConfig.GetSkillMixerGroupName");
  // Comes before the check of the path, so that a restart without a path does not keep the old
  // template.
  LetGoOfTemplate();
  if (path.empty()) return;
  // The template's source stands silent and switched off in the scene, and others are
  // copied from it.
  LoadNowOrLater<engine::Template>(template_, path, this, [this](const auto& source) {
    if (source) AudioSrc = source->build(root_->object())->template get<engine::AudioSource>();
  });
}

void EffectAudioManager::LetGoOfTemplate() {
  LUA_METHOD(LetGoOfTemplate);
  if (AudioSrc) engine::destroy(AudioSrc->object());
  AudioSrc = none;
  template_.Release();
}

Ref<Vorn::Res::AssetReference> EffectAudioManager::AudioAR() const {
  LUA_GET(AudioAR);
  return template_.Reference();
}

bool EffectAudioManager::IsAudioSrcReady() const {
  LUA_GET(IsAudioSrcReady);
  return static_cast<bool>(AudioSrc);
}

void EffectAudioManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Plays come first because they renew deadlines, which the dismissal then checks.
  ProcessLastFrameEffectAudio();
  ProcessAudioDismiss();
}

// Numbers the tiles row by row. With size 100 and no known world, (250, 7, 130) lies in column 2
// of row 1: its centre is (250, 0, 150) and its id 2 + 1 * 1000 = 1002. Ids are distinct as long
// as x stays within the columns.
int EffectAudioManager::ConvertToAudioTileId(engine::Vec3 pos, Out<engine::Vec3> tileCenter) const {
  LUA_METHOD(ConvertToAudioTileId, pos, tileCenter);
  float size = audioTileSize_;
  // Rounds down and not towards zero, so that -50 falls into tile -1 and does not share tile 0
  // with 50.
  float x = std::floor(pos.x / size), z = std::floor(pos.z / size);
  tileCenter = engine::Vec3{(x + 0.5f) * size, 0, (z + 0.5f) * size};
  float world = MapConfigManager::Instance()->WoldRealSize().x;
  float columns = world > 0 ? std::floor(world / size) : columnsElsewhere;
  // Computed in double, since a float no longer holds each whole number above 16777216.
  return engine::toInt(x + double{z} * columns);
}

Ref<AudioSourceActor> EffectAudioManager::SpwanAudioSource(engine::Vec3 pos,
                                                           const std::string& audioMixerPath) {
  LUA_METHOD(SpwanAudioSource, pos, audioMixerPath);
  RunHere(*this);
  if (!IsAudioSrcReady()) {
    Logger::LogError("EffectAudioManager.SpwanAudioSource failed: IsAudioSrcReady(False)");
    return none;
  }
  engine::Vec3 centre;
  int tile = ConvertToAudioTileId(pos, centre);
  Ref<AudioSourceActor> source = (*TileAudioSource)[tile];
  if (!source) {
    source = New<AudioSourceActor>();
    // The empty mixer path only stores the template; the source itself is made by
    // CheckSpwanAudioSrc below, also for a further mixer on a tile that exists.
    source->Create(AudioSrc.lock(), std::to_string(tile), "");
    // The root is set first, because SetWorldPosition converts the centre into its space.
    source->SetRoot(root_.lock(), {});
    source->SetWorldPosition(centre);
    (*TileAudioSource)[tile] = source;
  }
  source->CheckSpwanAudioSrc(audioMixerPath);
  return source;
}

Ref<AudioSourceActor> EffectAudioManager::SpwanPersistentAudioSource(
    const std::string& audioMixerPath) {
  LUA_METHOD(SpwanPersistentAudioSource, audioMixerPath);
  RunHere(*this);
  if (!IsAudioSrcReady()) {
    Logger::LogError("EffectAudioManager.SpwanAudioSource failed: IsAudioSrcReady(" +
                     audioMixerPath + ")");
    return none;
  }
  auto source = New<AudioSourceActor>();
  source->Create(AudioSrc.lock(), "PersistentAudioSource", "");
  // Remembered so that Destroy can end it. It gets no root, and its first source is cloned when
  // something plays.
  persistentSources_.push_back(source);
  return source;
}

// Sets a sound up for a request. Throws for a group that the rules have not named.
void EffectAudioManager::Settle(const Ref<EffectAudioActor>& sound, AudioGroup group, bool isLoop,
                                float delay) const {
  LUA_METHOD(Settle, sound, group, isLoop, delay);
  sound->AudioMixerPath = mixerPaths_.at(group);
  sound->IsLoop = isLoop;
  sound->Delay = delay;
  if (delay > 0) sound->PlayBeginTime = Time::now();
}

// Keeps one actor for each clip path, however many requests there are. The first request makes it
// and starts the load; the sound itself waits for a later Tick.
void EffectAudioManager::SpwanEffectAudio(AudioGroup audioGroup, const std::string& audioPath,
                                          bool isLoop, float delay, engine::Vec3 pos) {
  LUA_METHOD(SpwanEffectAudio, audioGroup, audioPath, isLoop, delay, pos);
  if (audioPath.empty()) return;
  RunHere(*this);
  if (!sounds_.contains(audioPath)) {
    auto made = New<EffectAudioActor>();
    made->ResPath = audioPath;
    // Gives the clip time to load before ProcessAudioDismiss may drop the sound.
    made->DeadLine = Time::now() + GameDefine::MAX_AUDIO_CLIP_LEFT_TIME;
    // Done before the entry is made: a group without a mixer throws here, and would otherwise
    // leave an entry without an actor.
    Place(made, audioGroup, isLoop, delay, pos);
    sounds_[audioPath].actor = made;
    made->Start();
  }
  sounds_[audioPath].requests.push_back({audioGroup, isLoop, delay, pos});
}

// Sets a sound up for a request and gives it its tile's source, which may have gone
// since the request.
void EffectAudioManager::Place(const Ref<EffectAudioActor>& sound, AudioGroup group, bool isLoop,
                               float delay, engine::Vec3 pos) {
  LUA_METHOD(Place, sound, group, isLoop, delay, pos);
  Settle(sound, group, isLoop, delay);
  // Only skills share a named group here; the others use the group named after the clip.
  sound->MixerGroupName = group == AudioGroup::Skill ? groupNames_[group] : "";
  sound->Pos = pos;
  sound->ArmyAudioSource = SpwanAudioSource(pos, sound->AudioMixerPath);
}

void EffectAudioManager::ProcessLastFrameEffectAudio() {
  LUA_METHOD(ProcessLastFrameEffectAudio);
  for (auto& [path, sound] : sounds_) {
    if (!sound.requests.empty()) engine::guarded(path, [&, &path = path] { PlayRequests(path); });
  }
  // Walks backwards, since ready sounds are erased on the way. The index is checked again because
  // a play may have shortened the list by more than one.
  for (size_t i = persistentWaiting_.size(); i-- > 0;) {
    if (i >= persistentWaiting_.size() || !persistentWaiting_[i]->IsAudioReady()) continue;
    // Holds the actor while it is taken off the list. It is taken off before it plays, so it
    // starts from here only once.
    Ref<EffectAudioActor> ready = persistentWaiting_[i];
    persistentWaiting_.erase(persistentWaiting_.begin() + i);
    engine::guarded(ready->ResPath, [&] { ready->Play(ready->Delay); });
  }
}

// Plays the requests for one clip: as many as a frame may hear. As many again may wait
// for the next frame.
void EffectAudioManager::PlayRequests(const std::string& path) {
  LUA_METHOD(PlayRequests, path);
  constexpr size_t most = GameDefine::MAX_SKILL_EFFECT_AUDIO_COUNT;
  Sound& sound = sounds_[path];
  Ref<EffectAudioActor> actor = sound.actor;
  std::vector<Request> playing;
  // Until the clip is ready the requests stay queued, and the cut below applies to them as well.
  if (actor->IsAudioReady()) playing.swap(sound.requests);
  if (playing.size() > most) {
    sound.requests.assign(playing.begin() + most, playing.end());
    playing.resize(most);
  }
  // With a limit of 3, eight requests would play three, keep three for the next frame and drop the
  // last two.
  if (sound.requests.size() > most) sound.requests.resize(most);
  for (const Request& request : playing) {
    // The requests share one actor, so it is set up for each one's place, mixer and delay right
    // before the play.
    Place(actor, request.group, request.isLoop, request.delay, request.pos);
    actor->PlayOneShot(request.delay);
  }
}

// Makes a new actor for each call, even for a path that already has one. A source passed in is
// used as it is; without one, a persistent source is made.
Ref<EffectAudioActor> EffectAudioManager::SpwanPersistentEffectAudio(
    AudioGroup audioGroup, const std::string& audioPath, float delay,
    const Ref<AudioSourceActor>& audioSourceActor, bool isLoop) {
  LUA_METHOD(SpwanPersistentEffectAudio, audioGroup, audioPath, delay, audioSourceActor, isLoop);
  if (audioPath.empty()) return none;
  RunHere(*this);
  auto actor = New<EffectAudioActor>();
  actor->ResPath = audioPath;
  Settle(actor, audioGroup, isLoop, delay);
  actor->IsPersistent = true;
  actor->MixerGroupName = groupNames_[audioGroup];
  actor->ArmyAudioSource =
      audioSourceActor ? audioSourceActor : SpwanPersistentAudioSource(actor->AudioMixerPath);
  persistent_[audioPath].push_back(actor);
  persistentWaiting_.push_back(actor);
  // A negative delay leaves the clip unloaded. The actor then waits in the list until it is
  // started from elsewhere.
  if (delay >= 0) actor->Start();
  return actor;
}

void EffectAudioManager::ReleasePersistentEffectAudio(const Ref<EffectAudioActor>& effectAudioActor,
                                                      bool isReleaseAudioSource) {
  LUA_METHOD(ReleasePersistentEffectAudio, effectAudioActor, isReleaseAudioSource);
  if (!effectAudioActor) return;
  // The argument may refer to the very entry that is erased below, so a reference of its own keeps
  // the actor alive.
  Ref<EffectAudioActor> actor = effectAudioActor;
  auto sounds = persistent_.find(actor->ResPath);
  if (sounds == persistent_.end()) {
    Logger::LogWarning("EffectAudioManager.ReleasePersistentEffectAudio:" + actor->ResPath +
                       " failed");
    return;
  }
  // An actor that was released before is not in the list, and nothing more happens to it.
  if (std::erase(sounds->second, actor) == 0) return;
  // Otherwise a sound still waiting for its clip would stay queued after its release.
  std::erase(persistentWaiting_, actor);
  Ref<AudioSourceActor> source = actor->ArmyAudioSource;
  if (isReleaseAudioSource && source) {
    std::erase(persistentSources_, source);
    source->Destroy();
  }
  // Comes last, since it clears ResPath, by which the actor was looked up.
  actor->Destroy();
}

void EffectAudioManager::ProcessAudioDismiss() {
  LUA_METHOD(ProcessAudioDismiss);
  // The deadlines are checked only when this timer is over, not in each frame.
  if (!timeOuts_.isOver(Time::delta())) return;
  for (auto& [tile, source] : *TileAudioSource) {
    if (!source->IsTimeOut(Time::now())) continue;
    source->Destroy();
    TileAudioSource->erase(tile);
  }
  // Sounds and tiles go independently. A sound whose tile has gone gets a new one from Place at
  // its next request.
  for (auto& [path, sound] : sounds_) {
    if (!sound.actor->IsTimeOut(Time::now())) continue;
    sound.actor->Destroy();
    sounds_.erase(path);
  }
}

// Sounds do not destroy the sources they play on, so tiles and persistent sources are ended
// separately. The lists are cleared once their members are destroyed, and the root, under which
// the tiles' sources stand, goes last.
void EffectAudioManager::Destroy() {
  LUA_METHOD(Destroy);
  for (auto& [path, sound] : sounds_) sound.actor->Destroy();
  for (auto& [tile, source] : *TileAudioSource) source->Destroy();
  for (auto& [path, actors] : persistent_) {
    for (const auto& actor : actors) actor->Destroy();
  }
  for (const auto& source : persistentSources_) source->Destroy();
  LetGoOfTemplate();
  sounds_.clear();
  TileAudioSource->clear();
  persistent_.clear();
  persistentWaiting_.clear();
  persistentSources_.clear();
  if (root_) engine::destroy(root_->object());
}

}  // namespace client

// Explicit instantiation, which emits the members of both templates for this manager in this
// translation unit.
template class client::ManagerBase<client::EffectAudioManager>;
template class client::ModuleManager<client::EffectAudioManager>;
