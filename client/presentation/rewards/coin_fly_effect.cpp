// Bursts of icons, and the icons that wait for the next burst.
#include "client/presentation/rewards/coin_fly_effect.h"

#include <algorithm>
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/core/game_utility/bezier.h"
#include "client/core/game_utility/game_utility.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/ui/panels/ui_helper.h"
#include "client/ui/widgets/uimage.h"
#include "client/ui/widgets/uraw_image.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/frame/routine.h"
#include "engine/math/random.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec2;
using engine::Vec3;
using Vorn::UI::UImage;
using Vorn::UI::URawImage;

namespace {

// Seconds in which a burst makes its icons.
constexpr float shortestWindow = 0.5f, longestWindow = 1.5f;
constexpr int manyIcons = 20;  // a burst of so many icons takes longest
constexpr float shortestFlight = 0.1f, longestFlight = 0.5f;  // seconds of an icon's flight
constexpr float growth = 0.4f, shrinking = 0.9f;              // how far an icon grows, then shrinks
constexpr Vec3 aside{-100, -100, -100};  // place far away where icons wait for a burst

template <class T>
Ref<T> Part(const Ref<engine::Transform>& icon, const std::string& name) {
  Ref<engine::Transform> child = icon->find(name);
  return child ? child->object()->get<T>() : none;
}

// Tells at once whoever gives a part of an object, such as its transform: a burst copies it later.
void CheckPicture(const Ref<engine::Entity>& picture) {
  if (!picture || refCast<engine::SceneObject>(picture) || refCast<engine::Template>(picture))
    return;
  const engine::Entity& given = *picture;
  throw std::invalid_argument("a " + engine::bareTypeName(typeid(given)) +
                              " where an object or a template was expected");
}

}  // namespace

// One burst of icons. It lives as long as its routine, which may be cut off with the panel.
struct CoinFlyEffect::Burst {
  struct Flying {
    Ref<Coin> coin;
    Vec3 offset;  // way from the source on which the icon leaves
  };

  ~Burst() {
    if (of) engine::guarded("the end of a burst", [this] { End(); });
    TellEnd();  // tells of the end, unless that was told already
  }

  static engine::Routine Run(std::shared_ptr<Burst> burst) {
    GameUtility::UseHighFrameRate(true, false);
    while (!burst->of->stopFlag_ && burst->Step()) co_await engine::nextFrame();
    if (burst->of->stopFlag_) burst->Stop();
    burst->TellEnd();
  }

  void Tell(int phase, const Ref<Transform>& icon) {
    engine::guarded("a burst of icons", [&] { onFinish(phase, icon); });
  }
  void TellArrival(const Ref<Transform>& icon) {
    if (!std::exchange(isArrivalTold, true)) Tell(0, icon);
  }

  void TellEnd() {
    if (!std::exchange(isEndTold, true)) Tell(1, none);
  }

  // Makes and moves icons. False when there is nothing more to come.
  bool Step() {
    float seconds = engine::deltaOf(*of);
    for (size_t i = icons.size(); i-- > 0;) {
      if (Move(icons[i], seconds)) continue;
      Release(icons[i].coin);
      icons.erase(icons.begin() + i);
    }
    if (spawned < count) {  // the new ones show at the source first
      clock += seconds;
      for (int i = 0; std::ceil(clock / interval) > i && spawned < count; ++i) Spawn();
    }
    return spawned < count || !icons.empty();
  }

  void Spawn() {
    Vec3 offset = engine::Random::direction() * radius;
    Ref<Coin> coin = Take();
    coin->moveToctolTime = engine::divide(radius, of->moveSpeed);
    coin->isOverToctol = false;
    icons.push_back({coin, offset});
    ++spawned;
    clock -= interval;
  }

  // Moves an icon. False when it has arrived, or gone with its panel.
  bool Move(const Flying& flying, float seconds) {
    Coin& coin = *flying.coin;
    Ref<Transform> icon = coin.mTransform;
    if (!icon) return false;
    float pace = 0.1f + 0.9f * engine::clamp01(coin.mMoveTime);
    coin.mMoveTime += pace * seconds / duration * (coin.isOverToctol ? 1 : 0.5f);
    icon->setPosition(Bezier::EvaluateQuadratic(source, source + flying.offset, target,
                                                std::min(coin.mMoveTime, 1.0f)));
    icon->setLocalScale(Vec3::one * SizeOf(coin));
    if (coin.mMoveTime < 1) return true;
    TellArrival(none);
    AudioManager::Instance()->PlayUISound(arriveSoundPath);
    return false;
  }

  static float SizeOf(const Coin& coin) {
    if (!coin.isOverToctol) {
      return 1 + growth * std::min(engine::divide(coin.mMoveTime, coin.moveToctolTime, 1), 1.0f);
    }
    return 1 + growth - shrinking * std::min(coin.mMoveTime - coin.moveToctolTime, 1.0f);
  }

  void Stop() {
    for (; !icons.empty(); icons.pop_back()) {
      Ref<Coin> coin = icons.back().coin;
      TellArrival(coin->mTransform);
      Release(coin);
    }
  }

  void End() {
    for (const Flying& flying : std::exchange(icons, {})) Release(flying.coin);
    if (--of->playIndex_ == 0) of->stopFlag_ = false;
    GameUtility::UseHighFrameRate(false, false);
  }

  // The icons of a burst.

  Ref<Coin> Take() {
    Ref<Coin> coin = needCache ? FromCache() : none;
    if (!coin) coin = Make();
    EngineObjectExtensions::SetUIActive(coin->mTransform, true);
    coin->mTransform->setPosition(source);
    coin->mTransform->setLocalScale(Vec3::one);
    if (coin->itemFrame) coin->itemFrame->spriteName(frame);
    if (coin->imageRect && !needNativeSize) coin->imageRect->setSizeDelta(itemSize);
    for (const Weak<UImage>& behind : {coin->itemBg, coin->itemFrame}) {
      if (behind) behind->transform()->setSizeDelta(itemSize);
    }
    return coin;
  }

  // A waiting icon with this picture, made from the same template and sized the same way. None if
  // there isn't one.
  Ref<Coin> FromCache() {
    std::vector<Ref<Coin>>& idle = of->objectPool_[iconPath];
    std::erase_if(idle, [](const Ref<Coin>& coin) { return !coin->mTransform; });
    auto found = std::ranges::find_if(idle, [this](const Ref<Coin>& coin) {
      return coin->madeFrom == tempObj && coin->isNative == needNativeSize;
    });
    if (found == idle.end()) return none;
    Ref<Coin> coin = *found;
    idle.erase(found);
    return coin;
  }

  Ref<Coin> Make() {
    Ref<Transform> icon = CopyOf(tempObj, Group())->transform();
    icon->setPosition(source);
    icon->setRotation({});
    auto coin = New<Coin>();
    coin->iconPath = iconPath;
    coin->cache = needCache;
    coin->madeFrom = tempObj;
    coin->isNative = needNativeSize;
    coin->mTransform = icon;
    if (auto picture = Part<URawImage>(icon, "icon")) {
      picture->SetTexture(iconPath, needNativeSize);
    }
    bool isFramed = icon->childCount() == 3;
    if (icon->childCount() > 0) coin->imageRect = icon->child(isFramed ? 1 : 0);
    if (!isFramed) return coin;
    coin->itemBg = Part<UImage>(icon, "bg");
    coin->itemFrame = Part<UImage>(icon, "frame");
    if (coin->itemBg) coin->itemBg->spriteName(needCache ? "" : bgStr);
    return coin;
  }

  // The object below which all icons of one path stand.
  Ref<SceneObject> Group() {
    std::string name = std::to_string(std::hash<std::string>()(iconPath));
    if (Ref<Transform> group = UIHelper::FindChild(name, of->transform())) return group->object();
    return engine::createObject(name, of->object());
  }

  void Release(const Ref<Coin>& coin) {
    Ref<Transform> icon = coin->mTransform;
    if (!icon) return;
    if (!coin->cache) return engine::destroy(icon->object());
    icon->setLocalPosition(aside);
    coin->mMoveTime = 0;
    of->objectPool_[coin->iconPath].push_back(coin);
    EngineObjectExtensions::SetUIActive(icon, false);
  }

  Ref<CoinFlyEffect> of;
  Ref<engine::Entity> tempObj;
  std::string iconPath, bgStr, frame, arriveSoundPath;
  Vec3 source, target;
  int count;
  bool needCache, needNativeSize;
  Delegate<void(int phase, Ref<Transform> icon)> onFinish;
  Vec2 itemSize;

  float interval = 0;  // seconds from one icon to the next
  float radius = 0;    // radius of the sphere through which icons leave
  float duration = 0;  // seconds of a flight at full speed

  std::vector<Flying> icons = {};
  float clock = 0;  // seconds for which icons have become due
  int spawned = 0;
  bool isArrivalTold = false, isEndTold = false;
};

Ref<engine::SceneObject> CoinFlyEffect::CopyOf(const Ref<engine::Entity>& source,
                                               const Ref<SceneObject>& parent) {
  LUA_STATIC(CoinFlyEffect, CopyOf, source, parent);
  CheckPicture(source);
  if (auto stored = refCast<engine::Template>(source)) return engine::copy(stored, parent, true);
  return engine::copy(refCast<SceneObject>(source), parent, true);
}

void CoinFlyEffect::Play(const Ref<engine::Entity>& tempObj, const std::string& iconPath,
                         const std::string& bgStr, const std::string& frame,
                         const std::string& arriveSoundPath, Vec3 source, Vec3 target, int count,
                         bool needCache, bool needNativeSize,
                         const Delegate<void(int phase, Ref<Transform> icon)>& onFinish,
                         Vec2 itemSize) {
  LUA_METHOD(Play, tempObj, iconPath, bgStr, frame, arriveSoundPath, source, target, count,
             needCache, needNativeSize, onFinish, itemSize);
  CheckPicture(tempObj);
  source.z = target.z = 0;
  float way = engine::distance(source, target);
  generateTime = engine::lerp(shortestWindow, longestWindow, static_cast<float>(count) / manyIcons);
  ++playIndex_;
  auto burst =
      std::make_shared<Burst>(Ref(this), tempObj, iconPath, bgStr, frame, arriveSoundPath, source,
                              target, count, needCache, needNativeSize, onFinish, itemSize);
  burst->interval = engine::divide(generateTime, static_cast<float>(count));
  burst->radius = way * explosionRadius / 100;
  burst->duration = std::clamp(engine::divide(way, moveSpeed), shortestFlight, longestFlight);
  engine::start(*this, Burst::Run(std::move(burst)));
}

void CoinFlyEffect::StopPlay() {
  LUA_METHOD(StopPlay);
  if (playIndex_ > 0) stopFlag_ = true;
}

void CoinFlyEffect::Destroy() {
  LUA_METHOD(Destroy);
  for (const auto& [path, idle] : std::exchange(objectPool_, {})) {
    for (const Ref<Coin>& coin : idle) {
      if (coin->mTransform) engine::destroy(coin->mTransform->object());
      coin->mTransform = none;
    }
  }
}

LUA_EXPOSE(CoinFlyEffect::Coin);
REGISTER_TYPE(CoinFlyEffect);

}  // namespace client
