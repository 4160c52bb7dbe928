#pragma once
#include <fstream>
#include <map>
#include <memory>
#include <string>

namespace host {

// A file that tells what the client would have shown and played, in lines that begin with the frame and
// what they tell of. Tabs stand between the columns; the first lines name them.
class Record {
 public:
  // Throws WrongCall when the file can't be written.
  explicit Record(const std::string& path);
  void addFrame();  // writes down the frame that was drawn last

 private:
  void addDrawing();
  void addEffects();

  std::string path_;
  std::shared_ptr<std::ofstream> file_;  // sounds stop even after the last frame
  std::map<int, std::string> effects_;   // the models that are shown, by their ids
};

}  // namespace host
