#pragma once
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/frame/operation.h"

namespace engine {

// A fresh engine for one test, on clocks that only the test moves. Make it before anything else.
class TestEngine {
 public:
  TestEngine();
  ~TestEngine();

  void step(double seconds = 0.1);
  void steps(int count, double seconds = 0.1);
  // Moves the real time only, without a frame of the game.
  void advanceReal(double seconds);

  // While true, whatever is pending completes between the next two frames (see AnyOperation).
  static inline bool& finishAll = AnyOperation::finishAll;

  // Announces an error that the test provokes: a line of the log with this text has to come.
  void expectError(const std::string& text);
  const std::vector<Log::Line>& log() const { return log_; }
  // Whether any line of the log holds this text.
  bool logged(const std::string& text) const;

  // Ends the engine and answers what was wrong in the test, a line each: errors that nobody
  // announced or that never came, objects that outlived the engine.
  std::vector<std::string> finish();

 private:
  std::vector<Log::Line> log_;
  std::vector<std::string> expected_;
  int firstId_;
  bool finished_ = false;
};

}  // namespace engine
