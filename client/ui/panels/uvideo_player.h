#pragma once
#include <map>
#include <string>

#include "client/ui/panels/subtitles_i18n_config.h"
#include "client/ui/widgets/utext.h"
#include "engine/base/describe.h"
#include "engine/media/video.h"
#include "engine/ui/raw_image.h"

namespace client::Vorn::UI {

// Plays a video in the raw image beside it, or full screen on a camera, with subtitles. Changed
// settings count from the next `Load` or `Play` on.
class UVideoPlayer : public engine::Component {
 public:
  DEFINE_NESTED_ENUM(VideoPathType, VideoClip, AbsolutePathOrURL, RelativeToProjectFolder,
                     RelativeToStreamingAssetsFolder, RelativeToDataFolder,
                     RelativeToPersistentDataFolder)
  DEFINE_NESTED_ENUM(VideoFullScreenMode, No, FullScreenCameraNear, FullScreenCameraFar)
  DEFINE_NESTED_ENUM(VideoEventType, Prepare, End, Error)
  using MediaEvent = Delegate<void()>;

  UVideoPlayer();

  // Prepares the video. The event `Prepare` tells when it is ready.
  void Load();
  void Load(const std::string& path);
  void Load(VideoPathType type, const std::string& path);
  void Load(const Ref<engine::VideoClip>& clip);
  bool IsPrepared() const;  // whether the video is ready, and doesn't play yet
  // Plays the video, and prepares it first if nobody has.
  void Play(bool loop);
  void Play(VideoPathType type, const std::string& path, bool loop);
  void Play(const Ref<engine::VideoClip>& clip, bool loop);
  void Pause();
  void Stop();
  void ChangeAudioVolume(float delta);  // sets the volume, from 0 to 1

  // Sets the listener of an event; each event has one. An error also ends the video, and so does
  // the player's destruction while it plays.
  void AddListener(VideoEventType type, const MediaEvent& callback);
  void RemoveListener(VideoEventType type, const MediaEvent& callback);

  std::string Path() const;
  void Path(const std::string& path);
  Ref<engine::VideoClip> VideoClip() const;
  void VideoClip(const Ref<engine::VideoClip>& clip);
  VideoPathType PathType() const;
  void PathType(VideoPathType type);
  VideoFullScreenMode FullScreenMode() const;
  void FullScreenMode(VideoFullScreenMode mode);
  bool Loop() const;
  void Loop(bool loop);
  bool Subtitles() const;  // whether subtitles are on; false when the video has none
  void Subtitles(bool subtitles);
  Ref<client::SubtitlesI18NConfig> SubtitlesI18NConfig() const;
  void SubtitlesI18NConfig(const Ref<client::SubtitlesI18NConfig>& config);

  Weak<engine::Camera> TargetCamera;  // draws the video in full screen; any camera when not set
  std::map<VideoEventType, MediaEvent> Events;
  BOOST_DESCRIBE_CLASS(UVideoPlayer, (engine::Component), (TargetCamera, Events), (),
                       (_videoPathType, _videoPath, _videoClip, _autoPlay, _loop, _audioVolume,
                        _fullScreenMode, _subtitles, _subtitlesI18NConfig, _subtitleText))

 protected:
  void wake() override;
  void lateUpdate() override;
  void onDisable() override;
  void onDestroy() override;

 private:
  void _Play();
  void _Update();
  void InitMediaPlayer();
  void InitSubtitle();
  void ClearSubtitle();
  std::string GetFilePath(const std::string& path, VideoPathType type) const;
  std::string GetPath(VideoPathType type) const;
  Ref<engine::Camera> GetCamera();

  void OnPrepare();
  void OnEnd();
  void OnError(const std::string& message);
  void Tell(VideoEventType type);
  void EndPlay();
  template <class T>
  void Change(T& setting, const T& value) {
    if (setting == value) return;
    setting = value;
    dirty_ = true;
  }

  VideoPathType _videoPathType = VideoPathType::RelativeToStreamingAssetsFolder;
  std::string _videoPath;
  Ref<engine::VideoClip> _videoClip;
  bool _autoPlay = false, _loop = false;
  float _audioVolume = 1;
  VideoFullScreenMode _fullScreenMode = VideoFullScreenMode::No;
  bool _subtitles = false;
  Ref<client::SubtitlesI18NConfig> _subtitlesI18NConfig;
  Weak<UText> _subtitleText;

  Weak<engine::VideoPlayer> videoPlayer_;
  Weak<engine::RawImage> rawImage_;
  Ref<engine::RenderTexture> picture_;  // the texture that the raw image shows
  bool dirty_ = false;                  // settings have changed since the video was prepared
  bool isAwaited_ = false;              // somebody waits for the video's end
  Ref<SubtitleConfig> subtitleConfig_;
  int subtitleIndex_ = -1;  // the subtitle that was shown last
  int lastFrame_ = 0;
};

}  // namespace client::Vorn::UI
