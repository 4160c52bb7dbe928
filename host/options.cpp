/*
 * Turns the words of the command line into Options. The words are taken from left to right, each
 * value goes through a reader that checks its form, and a repeated option overwrites the earlier
 * one. Whatever depends on several options is checked after the loop, so their order doesn't
 * matter. All faults leave as WrongCall with a text for the user.
 */
#include "host/options.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <string_view>

namespace host {

// A new option needs a line here as well as a branch in readOptions(), whose error for unknown
// options points to this list.
const char* const helpText =
    "Runs the client without a window.\n"
    "\n"
    "  --content DIR    the content to run (content)\n"
    "  --settings FILE  addresses, keys and ids (settings.json of the content)\n"
    "  --script FILE    Lua that runs once the rules have started\n"
    "  --record FILE    writes what would be seen and heard: passes of cameras, sounds, effects,\n"
    "                   videos\n"
    "  --pictures DIR   paints a picture for each second of game time into this folder\n"
    "  --watch KIND     tells what pictures show wrongly: moments for what is there, gone or\n"
    "                   elsewhere for one of them, late for what changes though no time passes\n"
    "  --screen WxH     the screen in pixels, as 2400x1080\n"
    "  --server H:PORT  the game server; without it one runs in here and sends everything back\n"
    "  --offline        no game server\n"
    "  --debug-port N   runs Lua that is posted to this port, as Base64\n"
    "  --frames N       quit after N frames\n"
    "  --seconds S      quit after S seconds of game time\n"
    "  --step S         every frame lasts S seconds on all clocks, and nothing waits; offline\n"
    "                   unless --server is given\n"
    "  --help           this text\n"
    "\n"
    "Without --frames and --seconds it runs until Ctrl-C. It exits with 1 when an error line was\n"
    "written, with 2 for a wrong call.\n";

namespace {

// Reads a number that must fill the whole text: "12x", " 5" and an empty text are all refused, as
// is a number too large for its type.
template <class Number>
Number readNumber(const std::string& option, const std::string& text, Number least) {
  Number number{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  bool whole = error == std::errc() && end == text.data() + text.size();
  // from_chars accepts "inf" and "nan" for a double. A comparison with least would let both
  // through, so they are refused by isfinite.
  if (!whole || !std::isfinite(static_cast<double>(number)) || number < least) {
    const char* kind = std::is_integral_v<Number> ? "a whole number" : "a number";
    throw WrongCall(option + " takes " + kind + " above 0, not \"" + text + "\"");
  }
  return number;
}

// Accepts 1 to 65535.
int readPort(const std::string& option, const std::string& text) {
  int port = readNumber<int>(option, text, 1);
  if (port > 65535) throw WrongCall(option + ": there is no port " + text);
  return port;
}

// "2400x1080" is split at index 4 into 2400 and 1080. With a side missing, as in "2400x",
// readNumber() gets an empty text and throws.
engine::Vec2i readSize(const std::string& option, const std::string& text) {
  size_t cross = text.find('x');
  if (cross == std::string::npos) {
    throw WrongCall(option + " takes WIDTHxHEIGHT, not \"" + text + "\"");
  }
  return {readNumber<int>(option, text.substr(0, cross), 1),
          readNumber<int>(option, text.substr(cross + 1), 1)};
}

// Returns the path and not the content; it just makes sure that there is such a file, so that a
// typing error shows before the client starts.
std::string readFile(const std::string& option, const std::string& path) {
  if (!std::filesystem::is_regular_file(path)) {
    throw WrongCall(option + ": there is no file " + path);
  }
  return path;
}

std::string readAddress(const std::string& option, const std::string& text) {
  // The last colon counts, so a host may contain colons itself: "::1:7000" has the host "::1". A
  // colon at the very start would mean an empty host.
  size_t colon = text.rfind(':');
  if (colon == std::string::npos || colon == 0) {
    throw WrongCall(option + " takes HOST:PORT, not \"" + text + "\"");
  }
  // Called for its check alone; the address is passed on as text.
  readPort(option, text.substr(colon + 1));
  return text;
}

}  // namespace

Options readOptions(int count, char** words) {
  // The least value for --seconds and --step. A step of 0 can't be given, because 0 in Options
  // stands for real time.
  constexpr double shortest = 1e-6;
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string option = words[i];
    // Moves i to the value, so that the loop doesn't take it for an option. The next word is taken
    // whatever it looks like: "--record --offline" writes to a file named "--offline".
    auto value = [&]() -> std::string {
      if (i + 1 == count) throw WrongCall(option + " needs a value");
      return words[++i];
    };
    if (option == "--help") {
      options.help = true;
    } else if (option == "--offline") {
      options.offline = true;
    } else if (option == "--content") {
      options.content = value();
    } else if (option == "--settings") {
      options.settings = readFile(option, value());
    } else if (option == "--script") {
      options.script = readFile(option, value());
    } else if (option == "--record") {
      options.record = value();
    } else if (option == "--pictures") {
      options.pictures = value();
    } else if (option == "--watch") {
      options.watch = value();
      if (options.watch != "moments" && options.watch != "late") {
        throw WrongCall("--watch takes moments or late, not \"" + options.watch + "\"");
      }
    } else if (option == "--screen") {
      engine::Vec2i size = readSize(option, value());
      // The longer side becomes the width, so 1080x2400 and 2400x1080 give the same screen.
      options.screen = {std::max(size.x, size.y),
                        std::min(size.x, size.y)};  // a phone is held across
    } else if (option == "--server") {
      options.server = readAddress(option, value());
    } else if (option == "--debug-port") {
      options.debugPort = readPort(option, value());
    } else if (option == "--frames") {
      options.frames = readNumber<int64_t>(option, value(), 1);
    } else if (option == "--seconds") {
      options.seconds = readNumber<double>(option, value(), shortest);
    } else if (option == "--step") {
      options.step = readNumber<double>(option, value(), shortest);
    } else {
      throw WrongCall("unknown option " + option + " (--help lists them)");
    }
  }
  // Returns before the checks of folders, so the help also appears where there is no content.
  if (options.help) return options;
  if (!std::filesystem::is_directory(options.content)) {
    throw WrongCall("--content: there is no folder " + options.content);
  }
  if (options.offline && !options.server.empty()) {
    throw WrongCall("--offline takes no --server");
  }
  // Has to wait for the final content folder. Unlike a file given with --settings, this one isn't
  // checked for existence.
  if (options.settings.empty()) options.settings = options.content + "/settings.json";
  return options;
}

}  // namespace host
