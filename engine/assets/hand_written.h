#pragma once
#include <string>

#include "engine/assets/bundle.h"

namespace engine {

// Where an asset comes from, when it is a loose file and so written by hand; of a packed one
// nothing. Only people want to hear about misspelled names.
std::string handWritten(const Ref<Bundle>& home, const std::string& source);

// A class of assets can name what nobody can have meant, though the file is read without complaint.
// The function answers that for an asset, or an empty text; the log has it once for each file.
//   const AuthorCheck<Mesh> check([](const Mesh& mesh) { return std::string(…); });
using FindFault = std::function<std::string(const Asset& asset)>;
void addAuthorCheck(FindFault faultOf);
template <class T>
struct AuthorCheck {
  explicit AuthorCheck(std::string (*faultOf)(const T& asset)) {
    addAuthorCheck([faultOf](const Asset& asset) {
      auto* fitting = dynamic_cast<const T*>(&asset);
      return fitting ? faultOf(*fitting) : "";
    });
  }
};
// Logs what the checks find in an asset that was written by hand. Nothing without a source.
void tellAuthor(const Asset& asset, const std::string& source);

}  // namespace engine
