#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Captures a few seconds of the engine's profiler in a file, with a countdown on the screen.
class ProfilerUtils {
 public:
  static void BeginRecord();  // nothing while a capture runs
  static void EndRecord();

  static inline std::string FileUrl;

  // One capture. It goes when its time is over.
  class InternalBehaviour : public engine::Component {
   public:
    InternalBehaviour();
    void Begin();
    void End();
    // The last capture. Throws when there is no such file.
    static Bytes ReadFile();

    std::string m_DebugInfo;  // on the screen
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
    float lastDeltaTime_ = 0;  // recorded so far, in seconds
  };
  static inline Weak<engine::SceneObject> profilerNodeObject;  // which holds it
  BOOST_DESCRIBE_CLASS(ProfilerUtils, (), (FileUrl, profilerNodeObject), (), ())

 private:
  static inline Weak<InternalBehaviour> logBehaviours_;
};

}  // namespace client
