#pragma once
#include "client/assets/held_asset.h"
#include "client/assets/patch/patch_events.h"
#include "client/core/lua/value.h"
#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/uslider.h"
#include "engine/ui/text.h"

namespace client {

// The screen of a resource update: steps, sizes, speed, and what to do after a failure.
// It works on the children of the loading panel.
class UpdateResLoading : public engine::Component {
 public:
  using Action = Delegate<void()>;

  // Asks or tells the player something. The rules show the dialogs, and the texts are
  // language keys.
  void ShowOptionBox(const Action& confirmCB, const Action& cancelCB, const std::string& title,
                     const std::string& content, const std::string& confirmText,
                     const std::string& cancelText);
  void ShowMessageBox(const std::string& content, const Action& clickCallback,
                      const Rest& texts = {});
  void SendOperationEvent(Vorn::Res::Patch::EPatchOperation operation);
  void OnClickFixBtn();

  void OnPatchStatesChange(const Ref<IMessage>& msg);
  void OnFoundUpdateFiles(const Ref<IMessage>& msg);
  void OnDownloadFilesProgress(const Ref<IMessage>& msg);
  void OnFoundForceInstallAPP(const Ref<IMessage>& msg);
  void OnWebPatchManifestDownloadFailed(const Ref<IMessage>& msg);
  void OnWebFileDownloadFailed(const Ref<IMessage>& msg);
  void OnWebFileCheckFailed(const Ref<IMessage>& msg);

  HeldAsset loadRef;  // the asset of the loading panel
  BOOST_DESCRIBE_CLASS(UpdateResLoading, (engine::Component), (), (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  void Listen();
  void SetTip(const std::string& text);
  // The download speed as text: the mean of the last three samples.
  std::string TakeSpeed(int64_t downloaded);

  Weak<Vorn::UI::USlider> slider_;
  Weak<engine::TextView> tips_, progress_;
  Weak<Vorn::UI::UButton> btn_;

  double lastTime_ = 0;
  int64_t lastSize_ = 0;
  double lastSpeed_ = 0, thirdSpeed_ = 0;  // speeds of the samples before, in KB per second
};

}  // namespace client
