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
  // Finds the component by its type, since a stored reference only tells the object.
  void afterRead();
  std::string slip() const;

  int64_t fileId = 0;  // the number by which the script knows the component
  Weak<engine::Component> objectValue;
  std::string componentType;
};
BOOST_DESCRIBE_STRUCT(UIComponentInfo, (), (fileId, objectValue, componentType))

// The root component of every panel. It gives the panel's script its components, plays its groups
// of tweens by number, wakes its canvases a few at a time, and keeps it clear of cut-outs.
class UIPrefabManifest : public engine::Component {
 public:
  // The components for the script, always in the same table:
  // {[fileId] = {component = …, fullType = "…"}}
  LuaTable UiManifestDic();
  LuaTable toLuaDic();

  // The callback is called once, when the panel has started and its canvases are awake, or when the
  // panel goes before that. One that is registered later isn't called.
  void RegisterAwakeFinish(const Delegate<void()>& callback);
  void TryFinishAwakeImmediate();  // all canvases that are left wake with the next step

  // Play the panel's groups of tweens for entering or leaving, one group after another. An
  // immediate play is over inside the call. False when the panel has no group for entering.
  bool PlayEnterGroupSequence(bool bImmediate, const Delegate<void()>& finishCb);
  bool PlayExitGroupSequence(bool bImmediate, const Delegate<void()>& finishCb);

  // Plays all tweens of a group, forward or back. The callback is called when the first tween is
  // there, or at once when the group has none.
  void PlayUITweenByGroup(int group, const Delegate<void()>& finishCb, bool forward);
  void ImmediateFinishTweenByGroup(int group, bool forward);
  // Sets a callback for the next play of a group. It is called at the end of the last tween that
  // takes any time.
  void SetUITweenGroupCallBack(int group, const Delegate<void()>& finishCb, bool forward);
  // The longest time that a tween of the group takes, in seconds with its delay, and that tween; -1
  // without such a group.
  float GetGroupMaxDuration(int groupId, Out<Ref<UTween>> maxTween) const;

  // Sets more room at the panel's sides, for screens with a cut-out.
  void SetAlienScreenOffest(float offleft, float offright);
  void AlienScreenFixSize(const Ref<IMessage>& message);

  // Takes the blurred picture behind the panel, if it has one.
  void CaptureScreenBlur(const Delegate<void()>& screenCb);
  void ReleaseScreenBlur();
  bool PanelNeedScreenBlur() const;
  Ref<Vorn::UI::UScreenBlur> ScreenBlur() const;
  void ScreenBlur(const Ref<Vorn::UI::UScreenBlur>& value);

  Ref<engine::Transform> PanelTitleTransform() const;
  void PanelTitleTransform(const Ref<engine::Transform>& value);
  bool bInitManifest() const;  // whether the panel has its `PanelId`
  void Refresh();              // does nothing, but the rules may replace it

  // Adds the component's own id to `PanelId`, once: when the panel wakes, or when a tween of the
  // panel wakes first.
  void InitPanelId();

  std::string assetPath;
  Weak<engine::Transform> attachRoot;  // the script puts content below this object
  int PanelId = 0;  // the panel's number: with that of a group it gives the group's key
  // The components for the script, until it has its table.
  std::vector<UIComponentInfo> componentInfos;
  std::vector<int> enterTweenGroupList, existTweenGroupList;
  // Room at the panel's sides while the device lies on its left side; on the right side they change
  // places.
  float leftInset = 0, rightInset = 0;
  float leftInsetOffest = 0, rightInsetOffest = 0;
  std::string openSoundPath = "audio/general_window_in";
  std::string closeSoundPath = "audio/general_window_out";
  // Canvases that are stored inactive, and woken by the panel.
  std::vector<Weak<engine::SceneObject>> childCanvas;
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
  engine::Routine FrameAwake();
  void TryExcuteLoadPrefabFinish();

  // The panel's own tweens of a group: another panel's group may have the same key.
  std::vector<Ref<UTween>> TweensOf(int group) const;
  Ref<engine::Sequence> GenPanelEnterSequence(bool bImmediate);
  Ref<engine::Sequence> GenPanelExistSequence(bool bImmediate);
  Ref<engine::Sequence> GenSequence(const std::vector<int>& groups, bool bImmediate, bool enters);
  void PlaySequence(bool enters, bool bImmediate, const Delegate<void()>& finishCb);
  void TellEnd(const std::vector<Delegate<void()>>& waiting);
  void KillSequence();

  LuaTable luaDic_;
  Delegate<void()> startCallback_;
  bool bInitManifest_ = false;
  bool hasInsets_ = false;  // the panel has room at its sides now
  bool started_ = false, childrenActive_ = false, wakesAllNow_ = false;
  int awakeCanvasCount_ = 0;
  Ref<engine::Sequence> sequence_;         // in which the panel enters or leaves
  std::vector<Delegate<void()>> waiting_;  // callbacks for its end
  bool tellsEnd_ = false;
  Weak<engine::Transform> panelTitleTransform_;
  Weak<Vorn::UI::UScreenBlur> screenBlur_;
};

}  // namespace UI::StaticBindComponent
}  // namespace client
