/*
 * Plays the recruit scene as timed sequences of camera clips, beams and pedestals. The two reward
 * plays first end whatever runs, then build a sequence and hand it to Run, which keeps it in
 * running_ together with the callback of whoever waits. An entry leaves that list either when its
 * sequence completes or through EndAll, and its callback is called just then. SetContinueRecruit
 * has to come before the play it concerns, since bContinue decides which steps the sequence gets.
 */
#include "client/presentation/rewards/recruit_tween.h"

#include <cmath>

#include "client/presentation/effects/telm_gfx_player.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;
using TelmToolkit::TelmGFXPlayer;
using Transforms = RecruitTween::Transforms;

namespace {

constexpr float pedestalDistance = 9.48f;  // distance of the pedestals from the camera
constexpr int firstQuality = 2;            // the lowest quality with beams and lens effects
// Seconds from the scene's beginning to its steps.
constexpr float intro = 0.3f, beams = 1.3f, oneReward = 4, tenBeams = 2.7f;
// Clips of the camera.
constexpr const char *introClip = "a_ui_summon_02_camera_01",
                     *beamsClip = "a_ui_summon_02_camera_02";

// Gives none for an index outside the list and for an object that is gone. Callers rely on this:
// quality 1 becomes index -1 after firstQuality is taken off, and simply shows nothing.
Ref<engine::Transform> At(const Transforms& list, int index) {
  return index >= 0 && index < std::ssize(list) ? list[index].lock() : none;
}

// The effects on the pedestals are stored in another order than the beams, so firstQuality does
// not apply to them. Quality 5 is found in slot 0, 3 in slot 1, 2 in slot 2 and 4 in slot 3; any
// other number is passed on, and At rejects it if the list is too short.
int AppearSlot(int quality) {
  switch (quality) {
    case 3: return 1;
    case 4: return 3;
    case 5: return 0;
    default: return quality;
  }
}

Ref<TelmGFXPlayer> PlayerOf(const Ref<engine::Transform>& effect) {
  return effect ? effect->object()->get<TelmGFXPlayer>() : none;
}

// The object is made active before its player starts. An effect without a player is just shown.
void Play(const Ref<engine::Transform>& effect) {
  if (!effect) return;
  effect->object()->setActive(true);
  if (auto player = PlayerOf(effect)) player->Play();
}

void Hide(const Weak<engine::Transform>& what) {
  if (what) what->object()->setActive(false);
}
void Hide(const Transforms& all) {
  for (const Weak<engine::Transform>& one : all) Hide(one);
}

void Init(const Transforms& effects) {
  for (const Weak<engine::Transform>& effect : effects) {
    if (auto player = PlayerOf(effect)) player->Init();
  }
}

}  // namespace

void RecruitTween::wake() {
  LUA_METHOD(wake);
  Hide(pedestalRoot);
  Hide(searchBeam);
  SpreadPedestals();
  for (const Transforms* effects :
       {&searchBeam, &searchBeam1, &searchBeam2, &searchBeam3, &camEffects}) {
    Init(*effects);
  }
  for (const RecruitEffect& effect : showEffects) {
    Init(effect.pedestals);
    Init(effect.pedestalCircle);
  }
  // The star plays from the moment the scene wakes, so its player is readied first. PlayerOf and
  // Play both pass over a star that was not found.
  Ref<Transform> star = gfxAnim ? gfxAnim->transform()->find("gfx_ui_star_01") : none;
  if (auto player = PlayerOf(star)) player->Init();
  Play(star);
}

// Spaces the pedestals evenly over the view, with a gap of one step at both ends. With four
// pedestals, a width of 10 and the camera at x = 0, first is 5 and step is 2, which gives the
// places 3, 1, -1 and -3. The camera is turned by 180 degrees, so a greater x lies further to the
// left of the picture.
void RecruitTween::SpreadPedestals() {
  LUA_METHOD(SpreadPedestals);
  spreadOver_ = ViewShare();
  if (!camera) return;
  std::vector<Vec3> corners = GetCorners(pedestalDistance);
  // The turned camera has its right corner at the smaller x, hence the absolute value.
  float width = std::abs(corners.at(0).x - corners.at(1).x) * edgeDis;
  float first = camera->transform()->position().x + width / 2;
  float step = width / static_cast<float>(pedestals.size() + 1);
  for (size_t i = 0; i < pedestals.size(); ++i) {
    Ref<Transform> pedestal = pedestals[i];
    // A pedestal that is missing leaves its place empty, and the others keep theirs.
    if (!pedestal) continue;
    Vec3 place = pedestal->position();
    pedestal->setPosition({first - step * static_cast<float>(i + 1), place.y, place.z});
  }
}

// How broad the row of pedestals is, as a multiple of the view's height.
float RecruitTween::ViewShare() const {
  LUA_METHOD(ViewShare);
  // A view of 1920 by 1080 with an edgeDis of 0.9 gives 1.6. Without a camera the result is 0.
  return camera ? camera->ratio() * edgeDis : 0;
}

// The scene before and between recruits.

void RecruitTween::ResetPosition() {
  LUA_METHOD(ResetPosition);
  EndAll();
  bContinue = false;
  // The camera has to stand before SpreadPedestals runs, which measures the view from the camera's
  // place and field of view.
  ShowPlaceOf(1);
  if (spreadOver_ != ViewShare()) SpreadPedestals();  // the device may have been turned
  Hide(pedestalRoot);
  HideShowEffects();
}

void RecruitTween::SetContinueRecruit(bool next, bool isTen) {
  LUA_METHOD(SetContinueRecruit, next, isTen);
  // This is read before EndAll, which empties the list.
  const bool isSkipped = !running_.empty();  // whether the player has skipped the last recruit
  EndAll();
  bContinue = next;
  if (isTen) {
    ShowPlaceOf(10);
  } else if (heroes_ == 10 || isSkipped) {
    ShowPlaceOf(1);
    if (next) SkipIntro();
  }
  // Hides the last hero's pedestals, unless a single hero follows at once.
  if (isTen || !next) Hide(pedestalRoot);
  HideShowEffects();
}

void RecruitTween::ShowPlaceOf(int heroes) {
  LUA_METHOD(ShowPlaceOf, heroes);
  heroes_ = heroes;
  if (heroes == 1) return PlaceCamera({0, 3, 3}, {0, -180, 0}, 30);
  PlaceCamera({0, 4.35f, -4.8f}, {-10, -180, 0}, 45);
}

void RecruitTween::PlaceCamera(Vec3 place, Vec3 angles, float fieldOfView) {
  LUA_METHOD(PlaceCamera, place, angles, fieldOfView);
  if (!camera) return;
  if (camAnim) camAnim->stop();  // a clip would lead the camera away
  camera->transform()->setPosition(place);
  camera->transform()->setEulerAngles(angles);
  camera->fieldOfView = fieldOfView;
}

void RecruitTween::HideBeams() {
  LUA_METHOD(HideBeams);
  for (const Transforms* beams :
       {&searchBeam, &searchBeam1, &searchBeam2, &searchBeam3, &camEffects}) {
    Hide(*beams);
  }
}
void RecruitTween::HideShowEffects() {
  LUA_METHOD(HideShowEffects);
  HideBeams();
  for (const RecruitEffect& effect : showEffects) {
    Hide(effect.pedestals);
    Hide(effect.pedestalCircle);
  }
}

// The scene with one hero, and with ten.

void RecruitTween::PlayGetRewardTween(int quality, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayGetRewardTween, quality, finishCb);
  EndAll();  // an earlier play would show its hero amid these beams
  HideBeams();
  // The lists begin with quality 2, so quality 4 takes index 2 both for the beam and for the lens.
  int slot = quality - firstQuality;
  Ref<engine::Sequence> steps = engine::sequence();
  if (!bContinue) {
    steps->insertCallback(intro, {this, &RecruitTween::PlayIntro});
    steps->insertCallback(beams, {this, [this, slot] {
                                    Play(At(searchBeam, slot));
                                    Play(At(camEffects, slot));
                                    PlayCameraAnim(beamsClip);
                                  }});
  }
  // A following recruit has this step alone, at 0 seconds. A first one has the intro at 0.3, the
  // beam at 1.3 and the reward at 4 seconds.
  steps->insertCallback(bContinue ? 0 : oneReward, {this, &RecruitTween::ShowOneReward});
  Run(steps, finishCb);
}

void RecruitTween::PlayTenGetRewardTween(int quality1, int quality2, int quality3,
                                         const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayTenGetRewardTween, quality1, quality2, quality3, finishCb);
  EndAll();
  HideBeams();
  Ref<engine::Sequence> steps = engine::sequence();
  if (!bContinue) steps->insertCallback(intro, {this, &RecruitTween::PlayIntro});
  // Ten heroes keep their beams even when the intro is skipped. The rewards come at 1.3 + 2.7 = 4
  // seconds in a first recruit, and at 2.7 seconds in a following one.
  float start = bContinue ? 0 : beams;
  steps->insertCallback(start, {this, [=, this] {
                                  Play(At(searchBeam1, quality1 - firstQuality));
                                  Play(At(searchBeam2, quality2 - firstQuality));
                                  Play(At(searchBeam3, quality3 - firstQuality));
                                  // The lens has one effect for all three beams, chosen by the
                                  // first quality.
                                  Play(At(camEffects, quality1 - firstQuality));
                                  PlayCameraAnim(beamsClip);
                                }});
  steps->insertCallback(start + tenBeams, {this, &RecruitTween::ShowTenReward});
  Run(steps, finishCb);
}

void RecruitTween::Run(const Ref<engine::Sequence>& steps, const Delegate<void()>& finishCb) {
  LUA_METHOD(Run, steps, finishCb);
  running_.emplace_back(steps, finishCb);
  steps->owner(Ref(this));
  // The plain pointer serves only to find the entry. A Ref held here would make the sequence own
  // itself through its callback.
  steps->onComplete({this, [this, over = steps.get()] {
                       auto one = std::ranges::find_if(
                           running_, [over](const auto& step) { return step.first.get() == over; });
                       if (one == running_.end()) return;
                       // The entry is removed before the callback is called. The callback may
                       // begin the next play, whose EndAll would otherwise call it a second time
                       // and change the list under the iterator.
                       Delegate<void()> waits = one->second;
                       running_.erase(one);
                       waits();
                     }});
}

// Ends all running plays, and tells those who wait. The rules may begin the next play
// as they hear of it.
void RecruitTween::EndAll() {
  LUA_METHOD(EndAll);
  // The list is emptied before anyone is told, so a play that a callback begins goes into the new
  // list and is not ended by this loop. Each sequence is stopped before its callback, so none of
  // its later steps can follow.
  for (const auto& [steps, waits] : std::exchange(running_, {})) {
    engine::kill(steps);
    engine::guarded("RecruitTween", waits);
  }
}
void RecruitTween::onDestroy() {
  LUA_METHOD(onDestroy);
  EndAll();
}

void RecruitTween::PlayIntro() {
  LUA_METHOD(PlayIntro);
  PlayCameraAnim(introClip);
  if (gfxAnim) gfxAnim->play();
}

// Puts the camera where the skipped beginning would have led it.
void RecruitTween::SkipIntro() {
  LUA_METHOD(SkipIntro);
  if (!camAnim) return;
  // Each clip is sampled at its last moment, in the order in which they would have played, so that
  // the second has the final say over whatever both of them move.
  for (const char* clip : {introClip, beamsClip}) camAnim->sample(clip, camAnim->length(clip));
}

void RecruitTween::ShowOneReward() {
  LUA_METHOD(ShowOneReward);
  Hide(searchBeam);
  Hide(camEffects);
  if (pedestalRoot) pedestalRoot->object()->setActive(true);
}

// Unlike ShowOneReward, this leaves the pedestals hidden and clears the three beams as well.
void RecruitTween::ShowTenReward() {
  LUA_METHOD(ShowTenReward);
  Hide(pedestalRoot);
  HideBeams();
}

Ref<engine::Transform> RecruitTween::GetPedestalsByIndex(int index) const {
  LUA_METHOD(GetPedestalsByIndex, index);
  return At(pedestals, index);
}

void RecruitTween::ShowEffectByIndex(int index, int quality, const Delegate<void()>& action) {
  LUA_METHOD(ShowEffectByIndex, index, quality, action);
  if (index >= 0 && index < std::ssize(showEffects)) {
    Hide(showEffects[index].pedestals);  // ends the effects of the hero before
    Hide(showEffects[index].pedestalCircle);
    Play(At(showEffects[index].pedestals, AppearSlot(quality)));
    Play(At(showEffects[index].pedestalCircle, AppearSlot(quality)));
  }
  PlayCameraAnim("a_ui_summon_03_camera");
  // The sequence is empty, so the callback does not wait for the effects to finish. It still goes
  // through Run, so that EndAll can answer it too.
  Run(engine::sequence(), action);
}

// The camera of the scene.

void RecruitTween::SetCameraVisible(bool show) {
  LUA_METHOD(SetCameraVisible, show);
  if (!camera) return;
  camera->depth = -1;
  // With no layers the camera draws nothing, yet it can still be placed and measured.
  camera->layers = show ? engine::Layers::bit(engine::Layers::number("RecruitLayer")) : 0;
}

void RecruitTween::PlayCameraAnim(const std::string& name) {
  LUA_METHOD(PlayCameraAnim, name);
  if (!camAnim) return;
  camAnim->clip = camAnim->named(name);
  camAnim->play();
}

// Needs a camera; SpreadPedestals checks for one before it calls this.
std::vector<Vec3> RecruitTween::GetCorners(float distance) const {
  LUA_METHOD(GetCorners, distance);
  Ref<Transform> place = camera->transform();
  // Half the height of the view at this distance. A field of view of 30 degrees at 9.48 gives
  // tan(15) * 9.48, about 2.54, so the view is about 5.08 high there.
  float high = std::tan(camera->fieldOfView / 2 * engine::degreesToRadians) * distance;
  Vec3 up = place->up() * high, right = place->right() * (high * camera->ratio());
  Vec3 middle = place->position() + place->forward() * distance;
  return {middle - right + up, middle + right + up, middle - right - up, middle + right - up};
}

void RecruitTween::Test() {
  LUA_METHOD(Test);
  if (camera)
    engine::shakePosition(camera->transform(), 0.5f, {.strength = {0.2f, 0.2f, 0}, .vibrato = 20});
}

REGISTER_TYPE(RecruitTween);

}  // namespace client
