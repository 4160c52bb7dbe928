// Runs the client without a window and tells how it went.
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <optional>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "client/assets/asset_system.h"
#include "client/core/event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/settings.h"
#include "client/core/singletons.h"
#include "client/shell/devtools/remote_debug.h"
#include "client/shell/fsm/fsm_manager.h"
#include "engine/base/describe.h"
#include "engine/base/file.h"
#include "engine/device/bridge.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/media/video.h"
#include "engine/painting/painting.h"
#include "engine/scene/scene.h"
#include "host/options.h"
#include "host/record.h"
#include "host/sample_chat.h"
#include "host/sample_pictures.h"
#include "host/sample_server.h"
#include "host/watch/watch.h"

namespace {

using client::LuaManager;

// Set by the signal handler and read after each frame, so Ctrl-C lets the current frame finish and
// the summary still appears.
std::atomic<bool> interrupted{false};
// Counts every error line, also those that are held back as repeats or not shown. More than 0
// makes the program exit with 1.
std::atomic<int> errorLines{0};

void onSignal(int signal) {
  interrupted = true;
  std::signal(signal, SIG_DFL);  // a second signal ends the program at once
}

// What fails in every frame is told once a second. One thread at a time asks.
bool isNews(const std::string& error) {
  // Keyed by the whole text, so messages that differ in a single number count as different errors.
  static std::map<std::string, double> told;
  double now = engine::Time::realNow();
  auto [before, isNew] = told.try_emplace(error, now);
  // An error told at 10.0 is held back at 10.5 and told again at 11.0. Held-back lines don't move
  // the time, else an error of every frame would be told just once.
  if (!isNew && now < before->second + 1) return false;
  before->second = now;
  return true;
}

constexpr char red[] = "\x1b[0;31m", plain[] = "\x1b[0m";

// Whether a stream leads to a terminal whose user wants colours.
bool showsColours(int stream) {
  // NO_COLOR counts only when it isn't empty. Output that goes to a file or a pipe stays without
  // colour codes, as isatty() is false there.
  const char *unwanted = std::getenv("NO_COLOR"), *terminal = std::getenv("TERM");
  return isatty(stream) && !(unwanted && *unwanted) && terminal &&
         terminal != std::string_view("dumb");
}

// In one piece, since the rules may print meanwhile. No code within the text ends the colour, or
// hides its end from the terminal.
std::string inRed(std::string text) {
  std::ranges::replace(text, '\x1b', '?');
  return red + text + plain;
}

// The sink of the engine's log. Errors go to stderr and the rest to stdout; counting comes before
// the filters, so that hidden errors still affect the exit code.
void writeLine(const engine::Log::Line& line) {
  using Level = engine::Log::Level;
  bool isError = line.level >= Level::Error;
  if (isError) ++errorLines;
  // isNews() notes the time of what it lets through, so it is asked only about errors that would
  // really be shown.
  if (!line.shown || (isError && !isNews(line.text))) return;
  // Without this, text still buffered for stdout could appear after an error that was written
  // later.
  std::fflush(stdout);  // the rules' prints go to stdout
  bool isRed = line.level > Level::Info && showsColours(isError ? STDERR_FILENO : STDOUT_FILENO);
  (isError ? std::cerr : std::cout) << (isRed ? inRed(line.text) : line.text) << std::endl;
}

// Plays a device whose whole screen is safe area and whose folders all lie in the content folder.
// It has to run before the scene opens.
void describeDevice(const host::Options& options) {
  const std::string& content = options.content;
  engine::Device& device = engine::device();
  device.screen = options.screen;
  device.resolutions = {device.screen};
  device.safeArea = {0, 0, static_cast<float>(device.screen.x),
                     static_cast<float>(device.screen.y)};
  device.packageFolder = content + "/package";
  device.dataFolder = content;
  device.persistentFolder = content + "/saved";
  // hardware_concurrency() may return 0 when the number is unknown.
  device.processors = std::max(1u, std::thread::hardware_concurrency());
  // Without the file the extraction fails and leaves the version as it was.
  std::ifstream(content + "/version.txt") >> device.version;  // only packed content has this file
}

// What a phone's Java classes would answer. A content without the file has none of them.
void playPhone(const std::string& content) {
  engine::guarded("phone.json", [&] {
    auto answers = engine::readFile(content + "/phone.json");
    if (!answers) return;
    engine::Bridge::answerFrom(engine::toText(*answers));
    engine::Bridge::setActivity(engine::New<engine::JavaObject>("android.app.Activity"));
  });
}

void tellStates() {
  using client::Vorn::Fsm::EFsmStateType;
  client::Vorn::Fsm::FsmManager::Entering.add([](int type) {
    std::cout << "State " << engine::enumName(static_cast<EFsmStateType>(type)) << std::endl;
  });
}

void onLogoEnd(const engine::Ref<client::IMessage>&) { std::cout << "Logo ends" << std::endl; }

void onVideo(const engine::VideoPlayer& player) {
  std::string name = std::filesystem::path(player.source()).filename();
  // The same callback hears of starts and ends, so the player's state tells which one it is.
  std::cout << "Video " << (player.playing() ? "plays: " : "ends: ") << name << std::endl;
}

void tellLogoAndVideos() {
  client::EventManager::Instance()->AddListener(client::EEventType::OnLogoHide, onLogoEnd);
  engine::VideoPlayer::onAnyone().add(onVideo);
}

// run() calls this before it opens the scene; onRules() later tells whether the port really
// listens.
void openDebugPort(int port) {
  client::RemoteDebug::Enabled = true;  // the client's start opens the debug port
  client::RemoteDebug::Instance()->Port = port;
}

// One run of the client: what is to happen after which frame, and what is told at the end.
class Run {
 public:
  explicit Run(const host::Options& options) : options_(options) {
    if (!options.record.empty()) record_.emplace(options.record);
    using For = host::Watch::For;
    if (!options.watch.empty()) {
      // readOptions() lets only "moments" and "late" through, so whatever isn't "late" means
      // moments here.
      watch_ = engine::New<host::Watch>(options.watch == "late" ? For::Late : For::Moments);
    }
  }

  // Takes the seconds of work that the frame needed. These are kept apart from time_, which adds
  // up game time and decides about pictures and --seconds.
  void afterFrame(double work) {
    frameTimes_.push_back(work);
    time_ += engine::Time::delta();
    if (record_) record_->addFrame();
    if (watch_) watch_->afterFrame();
    // With frames of 0.4 s, picture 0 is asked for at 0.4 and picture 1 at 1.2. At most one is
    // asked for per frame, so with frames longer than a second the numbers fall behind the
    // seconds.
    if (!options_.pictures.empty() && time_ >= pictures_) paintSecond();
    auto rules = LuaManager::InstanceIfAlive();
    if (rules && rules->LuaEnvExist()) {
      // The exchange lets onRules() run once, after the first frame in which the Lua environment
      // exists.
      if (!std::exchange(rulesMet_, true)) onRules(*rules);
      // Measured after each frame, because tell() runs when the singletons have already been
      // forgotten.
      luaKilobytes_ = rules->GetLuaUsedMemorySize();
    }
    // Whichever limit is reached first ends the run. The current frame is already in frameTimes_,
    // so --frames 100 quits after the hundredth.
    bool over = (options_.frames && frameTimes_.size() >= static_cast<size_t>(*options_.frames)) ||
                (options_.seconds && time_ >= *options_.seconds) || interrupted;
    if (over) engine::Loop::quit();
  }

  void tell() {
    for (const std::string& fault : watch_ ? watch_->faults() : std::vector<std::string>()) {
      std::cout << "Picture\t" << fault << std::endl;
    }
    // Without frames there is neither a worst nor a middle one to read.
    if (frameTimes_.empty()) return;
    double worst = *std::ranges::max_element(frameTimes_);
    // For an even count this is the upper of the two middle values: of 4 frames, the third
    // smallest. nth_element reorders the list, so it no longer follows the order of the frames.
    auto middle = frameTimes_.begin() + frameTimes_.size() / 2;
    std::ranges::nth_element(frameTimes_, middle);
    std::printf("%zu frames, median %.3f ms, worst %.3f ms, Lua heap %lld KB, %d error lines\n",
                frameTimes_.size(), *middle * 1000, worst * 1000,
                static_cast<long long>(luaKilobytes_), errorLines.load());
  }

 private:
  // Paints a picture with the next frame.
  void paintSecond() {
    std::string number = std::to_string(pictures_++);
    // Zeros in front let file names sort by number.
    number.insert(0, 4 - std::min<size_t>(number.size(), 4), '0');
    engine::Painting::save(options_.pictures + "/" + number + ".png");
  }

  void onRules(LuaManager& rules) {
    if (client::RemoteDebug::Instance()->IsListening()) {
      std::cout << "Takes Lua on port " << client::RemoteDebug::Instance()->Port << std::endl;
    }
    // A script needs rules that have started; otherwise --script is passed over and the error
    // explains where the rules begin.
    if (!rules.RulesStarted()) return tellWhereRulesAre();
    if (!options_.script.empty()) runScript(rules);
  }

  void tellWhereRulesAre() {
    using namespace client::Vorn::Res;
    bool isLoose = AssetSystem::LoadMode == EAssetLoadMode::ResourceMode;
    // Logged as an error, so a run whose rules didn't start exits with 1.
    engine::Log::error(
        "The rules can't be started, so the client stays in the login. The lines above "
        "tell why; the rules begin in " +
        (isLoose ? options_.content + "/Works/Resources/main.lua"
                 : "the chunk \"main\" of the released content"));
  }

  void runScript(LuaManager& rules) {
    engine::guarded("--script", [&] {
      // Binary, so that the bytes reach Lua unchanged.
      std::ifstream file(options_.script, std::ios::binary);
      client::Bytes code{std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
      rules.ExecuteScript(code, options_.script);
    });
  }

  // Only a reference: the options have to outlive the run.
  const host::Options& options_;
  std::optional<host::Record> record_;
  engine::Ref<host::Watch> watch_;
  // Seconds of work for each frame; its size is also the count of frames.
  std::vector<double> frameTimes_;
  double time_ = 0;
  // Number of the next picture, and the game second from which it is due.
  int pictures_ = 0;
  int64_t luaKilobytes_ = 0;
  bool rulesMet_ = false;
};

// The sink comes first, so that errors of all later steps are counted. The sample server and
// pictures stay in locals, which hold them until the run is over.
int run(const host::Options& options) {
  engine::Log::setSink(writeLine);
  describeDevice(options);
  engine::guarded("settings", [&] { client::Settings::Load(options.settings); });
  playPhone(options.content);
  host::startSampleChat();
  auto server = host::startSampleServer(options);
  auto pictures = host::startSamplePictures(options);
  tellStates();
  tellLogoAndVideos();
  if (options.debugPort) openDebugPort(*options.debugPort);
  if (!engine::openSceneNow("start")) return 1;
  Run client(options);
  engine::Loop::run(options.step, [&](double work) { client.afterFrame(work); });
  // Goes before tell(), so error lines written while the singletons are let go are still in the
  // printed count.
  client::Singletons::ForgetAll();
  client.tell();
  return errorLines > 0 ? 1 : 0;
}

}  // namespace

int main(int count, char** words) {
  // Threads share their memory: else each worker keeps what the largest file of the map has needed.
  mallopt(M_ARENA_MAX, 2);
  std::signal(SIGINT, onSignal);
  std::signal(SIGTERM, onSignal);
  // Encloses the run as well as the reading of options, since Record throws WrongCall when its
  // file can't be written.
  try {
    host::Options options = host::readOptions(count, words);
    if (options.help) {
      std::cout << host::helpText;
      return 0;
    }
    return run(options);
  } catch (const host::WrongCall& wrong) {
    std::cerr << "client: " << wrong.what() << std::endl;
    return 2;
  }
}
