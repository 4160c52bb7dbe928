#pragma once
#include <string>
#include <vector>

#include "client/core/event_manager.h"
#include "engine/frame/routine.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene_object.h"

namespace client {

class UTween;
namespace Vorn::UI {
class UScreenBlur;
}

namespace UI::StaticBindComponent {

// A component that a panel hands to its script.
struct UIComponentInfo {
  // A stored reference only tells the object: the type chooses among its components.
  void afterRead();

  int64_t fileId = 0;  // by which the script knows it
  Weak<engine::Component> objectValue;
  std::string componentType;
};
BOOST_DESCRIBE_STRUCT(UIComponentInfo, (), (fileId, objectValue, componentType))

// The root component of every panel. It gives the panel's script its components, plays its groups of
// tweens by number, wakes its canvases a few at a time, and keeps it clear of cut-outs.
class UIPrefabManifest : public engine::Component {
 public:
  // {[fileId] = {component = …, fullType = "…"}}: always the same table.
  LuaTable UiManifestDic();
  LuaTable toLuaDic();

  // Called once, when the panel has started and its canvases are awake, or when it goes before that. Who comes
  // later isn't called.
  void RegisterAwakeFinish(const Delegate<void()>& callback);
  void TryFinishAwakeImmediate();  // with the next step, all the rest wakes

  // The groups of the enter or exit list one after another; each group's tweens together. An immediate
  // one is over inside the call. False when there is nothing that could enter.
  bool PlayEnterGroupSequence(bool bImmediate, const Delegate<void()>& finishCb);
  bool PlayExitGroupSequence(bool bImmediate, const Delegate<void()>& finishCb);

  // All tweens of a group, to their ends or back. Who asks hears when the first one is there, or at once when
  // there is none.
  void PlayUITweenByGroup(int group, const Delegate<void()>& finishCb, bool forward);
  void ImmediateFinishTweenByGroup(int group, bool forward);
  // For the next time that it plays: follows the last tween that takes any time.
  void SetUITweenGroupCallBack(int group, const Delegate<void()>& finishCb, bool forward);
  // Seconds with the delay, and the tween that takes them; -1 without such a group.
  float GetGroupMaxDuration(int groupId, Out<Ref<UTween>> maxTween) const;

  // More room at the sides of a screen with a cut-out.
  void SetAlienScreenOffest(float offleft, float offright);
  void AlienScreenFixSize(const Ref<IMessage>& message);

  // The blurred picture behind the panel, if it has one.
  void CaptureScreenBlur(const Delegate<void()>& screenCb);
  void ReleaseScreenBlur();
  bool PanelNeedScreenBlur() const;
  Ref<Vorn::UI::UScreenBlur> ScreenBlur() const;
  void ScreenBlur(const Ref<Vorn::UI::UScreenBlur>& value);

  Ref<engine::Transform> PanelTitleTransform() const;
  void PanelTitleTransform(const Ref<engine::Transform>& value);
  bool bInitManifest() const;  // it has woken
  void Refresh();              // does nothing of its own

  // Adds its own number to `PanelId`, once: when it wakes, or when a tween of the panel wakes first.
  void InitPanelId();

  std::string assetPath;
  Weak<engine::Transform> attachRoot;  // below which the script puts content
  int PanelId = 0;                     // added to the number of a group, it gives the group's key
  std::vector<UIComponentInfo> componentInfos;  // until the script has its table
  std::vector<int> enterTweenGroupList, existTweenGroupList;
  // Room at the sides while the device lies on its left side; the other way round they change places.
  float leftInset = 0, rightInset = 0;
  float leftInsetOffest = 0, rightInsetOffest = 0;
  std::string openSoundPath = "audio/general_window_in";
  std::string closeSoundPath = "audio/general_window_out";
  std::vector<Weak<engine::SceneObject>> childCanvas;  // stored inactive
  BOOST_DESCRIBE_CLASS(UIPrefabManifest, (engine::Component),
                       (assetPath, attachRoot, PanelId, componentInfos, enterTweenGroupList,
                        existTweenGroupList, leftInset, rightInset, leftInsetOffest,
                        rightInsetOffest, openSoundPath, closeSoundPath, childCanvas),
                       (), ())

 protected:
  void wake() override;
  void onEnable() override;
  void start() override;
  void onDestroy() override;

 private:
  struct Playing {
    Ref<engine::Sequence> sequence;
    Delegate<void()> finished;
  };

  engine::Routine FrameAwake();
  void TryExcuteLoadPrefabFinish();

  // Its own: another panel's may share the key.
  std::vector<Ref<UTween>> TweensOf(int group) const;
  Ref<engine::Sequence> GenPanelEnterSequence(bool bImmediate);
  Ref<engine::Sequence> GenPanelExistSequence(bool bImmediate);
  Ref<engine::Sequence> GenSequence(const std::vector<int>& groups, bool bImmediate, bool enters);
  void PlaySequence(bool bEnterTween, const Ref<engine::Sequence>& sequence,
                    const Delegate<void()>& finishCb);
  void KillSequence(bool bEnterTween);

  LuaTable luaDic_;
  Delegate<void()> startCallback_;
  bool bInitManifest_ = false;
  bool hasInsets_ = false;  // at its sides, now
  bool started_ = false, childrenActive_ = false, wakesAllNow_ = false;
  int awakeCanvasCount_ = 0;
  Playing enter_, exit_;
  Weak<engine::Transform> panelTitleTransform_;
  Weak<Vorn::UI::UScreenBlur> screenBlur_;
};

}  // namespace UI::StaticBindComponent
}  // namespace client
