#pragma once
#include <vector>

#include "client/core/event_manager.h"
#include "client/ui/panels/uvideo_player.h"
#include "engine/ui/button.h"

namespace client {

// The screen of the opening video. It prepares the video behind the logo, and plays it when the
// logo has gone. Whoever touches the screen gets a button to skip the video.
class UIGameStartVideo : public engine::Component {
 public:
  static constexpr const char* VIDEO_PATH1 = "CG/CGVideo/video01.mp4";
  // The opening video for weak devices.
  static constexpr const char* VIDEO_PATH1_LOW = "CG/CGVideo/video01_low.mp4";
  static constexpr const char* Subtitles_PATH1 = "CGSubtitles/GameStartSubtitlesI18NConfig1";

  class VideoData : public Object {
   public:
    std::string videoPath;     // the video's path in the package
    std::string subtitlePath;  // the path of a built-in resource, or empty without subtitles
    Ref<engine::Operation<Ref<SubtitlesI18NConfig>>> subtitleResourceRequest;
    Ref<SubtitlesI18NConfig> subtitlesI18NConfig;
    BOOST_DESCRIBE_CLASS(VideoData, (Object), (videoPath, subtitlePath, subtitlesI18NConfig), (),
                         ())
  };

  UIGameStartVideo();
  std::vector<Ref<VideoData>> VideoDataList() const;  // the videos that this device plays

  Weak<Vorn::UI::UVideoPlayer> uVideoPlayer;
  Weak<engine::Camera> camera;
  Weak<engine::Button> showCloseButton;  // an invisible button as large as the screen
  Weak<engine::Button> closeButton;
  bool VideoEnd = false;  // the last video is over
  BOOST_DESCRIBE_CLASS(UIGameStartVideo, (engine::Component),
                       (VIDEO_PATH1, VIDEO_PATH1_LOW, Subtitles_PATH1, uVideoPlayer, camera,
                        showCloseButton, closeButton, VideoEnd),
                       (), ())

 protected:
  void wake() override;
  void start() override;
  void onDestroy() override;

 private:
  void LoadVideo(int index);
  engine::Routine LoadVideoCoroutine(Ref<VideoData> data);
  void LoadVideo(const Ref<VideoData>& data);
  // Plays the video when both the logo and the preparation are over.
  void PlayVideo();
  void PlayVideo(const Ref<IMessage>& message);

  void FullScreanBtnClick();
  void CloseVideo();
  void OnVideoEnd();

  std::vector<Ref<VideoData>> videoDataList_, videoDataListLow_;
  int currVideoIndex_ = 0;
};

}  // namespace client
