#pragma once
#include "client/assets/patch/patch_downloader.h"
#include "client/core/event_manager.h"
#include "client/core/threads/task.h"
#include "client/shell/fsm/fsm_state.h"
#include "engine/frame/routine.h"

namespace client::Vorn::Fsm {

// Fetches the server's manifest and what it has newer, then leads back to the login, which starts
// the rules again from the new content. After a failure the player decides on the next try.
class FsmUpdateRes : public FsmState {
 public:
  FsmUpdateRes();
  void Enter() override;
  void Execute() override;
  void Exit() override;
  // Takes the version's address and the resource version, with "&" between them.
  void ReceiveMsg(const std::string& msg) override;

  void GetDownloadFileList();
  Res::Patch::PatchManager::ElementList GetDownloadList();
  engine::Routine DownloadPatchManifest();
  engine::Routine DownloadFiles();

  void OnPatchOperationEventChange(const Ref<IMessage>& msg);
  void OnAppQuitOrPaused(const Ref<IMessage>& msg);
  void OnAppResume(const Ref<IMessage>& msg);
  void OnAppFix(const Ref<IMessage>& msg);
  void BackToLogin();
  // Begins the game without the update, and logs this reason.
  void PlayAsItIs(const std::string& reason);

  Ref<Res::Patch::PatchDownloader> InternalDownloader;
  BOOST_DESCRIBE_CLASS(FsmUpdateRes, (FsmState), (InternalDownloader), (), ())

 private:
  void Listen(bool on);
  // Records that the update is done. False when that fails, on a full disk, say: the
  // player may try again.
  bool FinishUpdate();
  void ReloadContent();

  std::string remoteCdnUrl_, remoteResVersion_;
  Ref<Task> manifestTask_;
  bool updateRes_ = false;  // whether the content is loaded anew when this state is left
  // What the next Execute has to do.
  bool nextToDownloadPatchManifest_ = false, nextGetDownloadFile_ = false,
       nextToDownloadFile_ = false;
};

}  // namespace client::Vorn::Fsm
