#pragma once
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/math/math.h"

namespace host {

// A wrong call of the program; the text says what is wrong.
struct WrongCall : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Options {
  std::string content = "content";
  engine::Vec2i screen{1920, 1080};
  std::string settings;           // settings.json of the content folder when not given
  std::string script;             // Lua, run once the rules have started
  std::string record;             // a file that tells what would be seen and heard
  std::string pictures;           // a folder for a picture of each second
  std::string watch;              // which faults to look for: "moments" or "late"
  std::string server;             // "HOST:PORT" of the game server; empty = one of our own
  bool offline = false;           // plays without a game server
  std::optional<int64_t> frames;  // quits after so many frames
  std::optional<double> seconds;  // quits after so much game time, in seconds
  std::optional<int> debugPort;   // a port that takes Lua from a developer
  double step = 0;                // length of every frame; 0 = real time
  bool help = false;
};

Options readOptions(int count, char** words);

extern const char* const helpText;

}  // namespace host
