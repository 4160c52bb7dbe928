#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Captures a few seconds of the engine's profiler in a file, with a countdown on the screen.
class ProfilerUtils {
 public:
  static void BeginRecord();  // does nothing while a capture runs
  static void EndRecord();

  static inline std::string FileUrl;

  // One capture, which ends itself when its time is over.
  class InternalBehaviour : public engine::Component {
   public:
    InternalBehaviour();
    void Begin();
    void End();
    // The file of the last capture. Throws when there is none.
    static Bytes ReadFile();

    std::string m_DebugInfo;  // the text that is shown on the screen
    static constexpr float MaxRecordTime = 5;
    BOOST_DESCRIBE_CLASS(InternalBehaviour, (engine::Component), (m_DebugInfo, MaxRecordTime), (),
                         ())

   protected:
    void update() override;
    void lateUpdate() override;
    void onDestroy() override;

   private:
    static inline std::string filePath_;
    bool isRecord_ = false;
    float lastDeltaTime_ = 0;  // seconds recorded so far
  };
  static inline Weak<engine::SceneObject> profilerNodeObject;  // the object that holds the capture
  BOOST_DESCRIBE_CLASS(ProfilerUtils, (), (FileUrl, profilerNodeObject), (), ())

 private:
  static inline Weak<InternalBehaviour> logBehaviours_;
};

}  // namespace client
