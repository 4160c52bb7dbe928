#pragma once
#include <map>
#include <set>
#include <string>

#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/scene/component.h"

namespace client {

// Collects the shaders that the graphics layer compiles on a test device while the game
// runs, and starts jobs of the build server that add them to those which ship with the
// game: the general job, and one of its own for each stage of the tutorial. A record is
// what the platform's log tells of one shader, joined by "*".
class ListenerAndroidNativeLog : public engine::Component {
 public:
  // Makes the listener, once and only while the developer's switch is on.
  static void CreateListener();

  // Takes a line of the platform's log, sent by the device's own reader.
  void NativeLogMessageReceived(const std::string& nativeLog);

  // The job for the tutorial's present stage, or nothing.
  static std::string GetJenkinsUrl();

  static std::string save_temp_Compiled_file();  // keeps waiting records during a pause

  static inline bool isOpenFun = false;
  // The address of a job below the build server's, with places for job, records,
  // player's account and the server's token.
  static constexpr const char* JENKINS_URL =
      "/job/Pelgo/job/{0}/buildWithParameters?token={3}&&mergesvcstr={1}&&username={2}";
  static constexpr const char* BASE_NAME = "Pelgo-Auto-MergeSVC";
  static constexpr const char* STAGEA = "Pelgo-Auto-MergeSVC-StageA新手射击";
  static constexpr const char* STAGEB = "Pelgo-Auto-MergeSVC-StageB新手内城第一关之前";
  static constexpr const char* STAGEC = "Pelgo-Auto-MergeSVC-StageC内城射击第一关到第二关";
  BOOST_DESCRIBE_CLASS(ListenerAndroidNativeLog, (engine::Component),
                       (isOpenFun, JENKINS_URL, BASE_NAME, STAGEA, STAGEB, STAGEC), (), ())

 protected:
  void wake() override;
  void onPause(bool paused) override;

 private:
  // Sends all waiting records to the general job, at once or after a moment in which more may come.
  engine::Routine HttpGet(int delay);
  // Sends the latest record to the job of the tutorial's stage.
  engine::Routine HttpGet2();
  // Reads which records of a job ship with the game already.
  engine::Routine LoadCompiledList(std::string path, std::string job);
  void parseNewCompiledShaderInfo(const std::string& shaderInfo);
  std::string Waiting();  // all waiting records as one text

  bool commiting_ = false;            // whether records are being sent to the general job
  std::set<std::string> nativeLogs_;  // records that wait for the general job
  std::string addStr_;                // the latest record
  // Records that ship with the game, by job.
  std::map<std::string, std::set<std::string>> packageSvcLists_;
};

}  // namespace client
