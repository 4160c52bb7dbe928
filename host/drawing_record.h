#pragma once
#include <fstream>
#include <string>

namespace host {

// A file that tells what each frame has drawn, in columns with tabs between them: frame, camera, pass,
// target, number of draws.
class DrawingRecord {
 public:
  // Throws WrongCall when the file can't be written.
  explicit DrawingRecord(const std::string& path);
  void addFrame();  // the last one

 private:
  std::string path_;
  std::ofstream file_;
};

}  // namespace host
