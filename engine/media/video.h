#pragma once
#include <map>
#include <string>

#include "engine/base/callback.h"
#include "engine/base/describe.h"
#include "engine/frame/operation.h"
#include "engine/graphics/camera.h"

namespace engine {

struct VideoFormat {
  float length = 2;  // seconds
  float frameRate = 30;
  int width = 1920, height = 1080;
};
BOOST_DESCRIBE_STRUCT(VideoFormat, (), (length, frameRate, width, height))

// A video among the assets.
class VideoClip final : public Asset {
 public:
  VideoFormat format;
  BOOST_DESCRIBE_CLASS(VideoClip, (Asset), (format), (), ())
};

// Plays a video: a clip, or an MP4 file. Nothing is shown. What would be known from inside a file stands
// in a text beside it, "video.mp4.json", of which everything may be left out:
//   {"length": 5, "frameRate": 25, "width": 1280, "height": 720}
//
// Videos follow unscaled time.
class VideoPlayer final : public Component {
 public:
  VideoPlayer() { join(Pass::Animation); }

  // Another one than before ends what plays.
  void setClip(const Ref<VideoClip>& clip);
  void setFile(const std::string& file);  // its path, or an address of a server
  // The clip's name, or the file.
  std::string source() const;

  // Takes a while, and ends with `onPrepared` or `onError`, never inside this call.
  void prepare();
  // Goes on after a pause, begins anew after the end, and prepares first where nobody did.
  void play();
  void pause();
  void stop();  // for good: it has to be prepared again
  bool prepared() const { return prepared_; }
  bool playing() const { return prepared_ && plays_; }

  // From 0 on.
  int frame() const;
  void setFrame(int frame) { position_ = frame; }
  // Of the prepared video.
  int frameCount() const;
  const VideoFormat& format() const { return format_; }

  // Of a sound track: 0 to 1, at first 1.
  float volume(int track) const;
  void setVolume(int track, float volume) { volumes_[track] = volume; }

  // Where its picture goes.
  DEFINE_NESTED_ENUM(Screen, Texture, CameraNear, CameraFar)
  // On a camera's plane: all of it, or as large as to leave no border.
  DEFINE_NESTED_ENUM(Fit, Inside, Outside)
  Screen screen = Screen::Texture;
  Ref<RenderTexture> texture;
  Weak<Camera> camera;
  Fit fit = Fit::Outside;

  bool loop = false;
  bool playsAutomatically = true;  // in the first frame after it is switched on
  CallbackList<void()> onPrepared;
  CallbackList<void()> onEnd;  // in a loop each time
  CallbackList<void(const std::string& problem)> onError;
  BOOST_DESCRIBE_CLASS(VideoPlayer, (Component),
                       (screen, texture, camera, fit, loop, playsAutomatically, onPrepared, onEnd,
                        onError),
                       (), (clip_, file_))

  // What would be seen: called when any of them begins to play, or no longer does.
  static CallbackList<void(const VideoPlayer& player)>& onAnyone();

 protected:
  void onEnable() override { isNew_ = true; }
  void onDisable() override;
  void animate() override;

 private:
  struct Opened {
    std::string problem;  // or none
    VideoFormat format;
  };
  static Opened open(const std::string& file);
  void finishPreparing(const Opened& opened);
  void setPlays(bool plays);

  Ref<VideoClip> clip_;
  std::string file_;
  Ref<Operation<Opened>> opening_;
  VideoFormat format_;
  bool isNew_ = false;  // just switched on
  bool prepared_ = false;
  bool plays_ = false;    // or will, once it is prepared
  bool isFresh_ = false;  // its present frame hasn't been seen
  double position_ = 0;   // in frames
  std::map<int, float> volumes_;
};

}  // namespace engine
