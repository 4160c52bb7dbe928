#pragma once
#include <vector>

#include "client/core/event_manager.h"
#include "client/ui/panels/uvideo_player.h"
#include "engine/ui/button.h"

namespace client {

// The screen of the opening video. It prepares the video behind the logo, plays it when that has gone, and
// shows a button to skip it to whoever touches the screen.
class UIGameStartVideo : public engine::Component {
 public:
  static constexpr const char* VIDEO_PATH1 = "CG/CGVideo/video01.mp4";
  static constexpr const char* VIDEO_PATH1_LOW = "CG/CGVideo/video01_low.mp4";  // for weak devices
  static constexpr const char* Subtitles_PATH1 = "CGSubtitles/GameStartSubtitlesI18NConfig1";

  class VideoData : public Object {
   public:
    std::string videoPath;     // in the package
    std::string subtitlePath;  // of a built-in resource, or none
    Ref<engine::Operation<Ref<SubtitlesI18NConfig>>> subtitleResourceRequest;
    Ref<SubtitlesI18NConfig> subtitlesI18NConfig;
    BOOST_DESCRIBE_CLASS(VideoData, (Object), (videoPath, subtitlePath, subtitlesI18NConfig), (),
                         ())
  };

  UIGameStartVideo();
  std::vector<Ref<VideoData>> VideoDataList() const;  // for this device

  Weak<Vorn::UI::UVideoPlayer> uVideoPlayer;
  Weak<engine::Camera> camera;
  Weak<engine::Button> showCloseButton;  // as large as the screen
  Weak<engine::Button> closeButton;
  bool VideoEnd = false;  // the last one is over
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
  // When logo and preparation are over, whichever comes last.
  void PlayVideo();
  void PlayVideo(const Ref<IMessage>& message);

  void FullScreanBtnClick();
  void CloseVideo();
  void OnVideoEnd();

  std::vector<Ref<VideoData>> videoDataList_, videoDataListLow_;
  int currVideoIndex_ = 0;
};

}  // namespace client
