#pragma once
#include <map>
#include <string>

#include "engine/base/callback.h"
#include "engine/base/describe.h"
#include "engine/frame/operation.h"
#include "engine/graphics/camera.h"

namespace engine {

struct VideoFormat {
  float length = 2;  // length of the video in seconds
  float frameRate = 30;
  int width = 1920, height = 1080;
};
BOOST_DESCRIBE_STRUCT(VideoFormat, (), (length, frameRate, width, height))

// A video that is stored as an asset, of which only the format is known.
class VideoClip final : public Asset {
 public:
  VideoFormat format;
  BOOST_DESCRIBE_CLASS(VideoClip, (Asset), (format), (), ())
};

// Plays a video, which is a clip or an MP4 file, without showing it. Whatever would be known from
// inside a file stands in a text beside it, "video.mp4.json", of which everything may be left out:
//   {"length": 5, "frameRate": 25, "width": 1280, "height": 720}
//
// Videos follow unscaled time.
class VideoPlayer final : public Component {
 public:
  VideoPlayer() { join(Pass::Animation); }

  // Chooses the video. Another one than before ends what plays.
  void setClip(const Ref<VideoClip>& clip);
  void setFile(const std::string& file);  // the path of a video file, or its address on a server
  // The name of the chosen clip, or the chosen file.
  std::string source() const;

  // Opens the video. This takes a while, and ends with `onPrepared` or `onError`, never
  // inside this call.
  void prepare();
  // Plays the video: goes on after a pause, begins anew after the end, and prepares first
  // where nobody did.
  void play();
  void pause();
  void stop();  // ends the video for good: it has to be prepared again
  bool prepared() const { return prepared_; }
  bool playing() const { return prepared_ && plays_; }

  // The number of the video's present frame, from 0 on.
  int frame() const;
  void setFrame(int frame) { position_ = frame; }
  // How many frames the prepared video has.
  int frameCount() const;
  const VideoFormat& format() const { return format_; }

  // The volume of one of the video's sound tracks: 0 to 1, at first 1.
  float volume(int track) const;
  void setVolume(int track, float volume) { volumes_[track] = volume; }

  // Where the video's picture goes: into a texture, or onto a camera's near or far plane.
  DEFINE_NESTED_ENUM(Screen, Texture, CameraNear, CameraFar)
  // How the picture fills a camera's plane: all of it is seen, or it is as large as to
  // leave no border.
  DEFINE_NESTED_ENUM(Fit, Inside, Outside)
  Screen screen = Screen::Texture;
  Ref<RenderTexture> texture;
  Weak<Camera> camera;
  Fit fit = Fit::Outside;

  bool loop = false;
  // Begins to play in the first frame after the player is switched on.
  bool playsAutomatically = true;
  CallbackList<void()> onPrepared;
  CallbackList<void()> onEnd;  // called each time a looping video begins anew, too
  CallbackList<void(const std::string& problem)> onError;
  BOOST_DESCRIBE_CLASS(VideoPlayer, (Component),
                       (screen, texture, camera, fit, loop, playsAutomatically, onPrepared, onEnd,
                        onError),
                       (), (clip_, file_))

  // Tells what videos would be seen: called when any player begins to play, or no longer does.
  static CallbackList<void(const VideoPlayer& player)>& onAnyone();

 protected:
  void onEnable() override { isNew_ = true; }
  void onDisable() override;
  void animate() override;

 private:
  struct Opened {
    std::string problem;  // why the video can't be opened; empty when it can
    VideoFormat format;
  };
  static Opened open(const std::string& file);
  void finishPreparing(const Opened& opened);
  void setPlays(bool plays);

  Ref<VideoClip> clip_;
  std::string file_;
  Ref<Operation<Opened>> opening_;
  VideoFormat format_;
  bool isNew_ = false;  // whether the player was just switched on
  bool prepared_ = false;
  bool plays_ = false;    // whether the video plays, or will once it is prepared
  bool isFresh_ = false;  // the video's present frame hasn't been seen yet
  double position_ = 0;   // how far the video has played, in frames
  std::map<int, float> volumes_;
};

}  // namespace engine
