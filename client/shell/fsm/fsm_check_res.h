#pragma once
#include "client/assets/held_asset.h"
#include "client/core/event_manager.h"
#include "client/shell/fsm/fsm_state.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client::Vorn::Fsm {

// Compares the server's three-part version with what is installed. Then it asks for a new
// installation, enters the game, or hands over to the update. The rules tell the server's version.
class FsmCheckRes : public FsmState {
 public:
  FsmCheckRes();
  void Enter() override;
  void Execute() override;
  void Exit() override;
  void ReceiveMsg(const std::string& msg) override;

  bool prepareLoadingPanel(const Ref<engine::Template>& panel);
  void PrepareToDownloadVersionInfo();
  void CheckGameVersion();
  void OnPatchOperationEventChange(const Ref<IMessage>& msg);

  Weak<engine::SceneObject> panelObj;
  bool panelPrepare = false;
  BOOST_DESCRIBE_CLASS(FsmCheckRes, (FsmState), (panelObj, panelPrepare), (), ())

 private:
  std::string serverVer_;
  HeldAsset loadRef_;  // the asset of the panel, which the panel releases
  bool nextToDownloadGameversion_ = false;
};

}  // namespace client::Vorn::Fsm
