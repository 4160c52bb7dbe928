#pragma once
#include <string>

#include "client/core/object.h"

namespace client {

// A file or folder in a zip archive.
struct ZipEntry {
  std::string Name;
  int64_t Size = 0;  // unpacked size in bytes
  bool IsDirectory = false;
};
BOOST_DESCRIBE_STRUCT(ZipEntry, (), (Name, Size, IsDirectory))

// Hears what the extraction of a zip archive does.
class UnzipCallback : public Object {
 public:
  // Called before an entry is unpacked; false leaves it out.
  virtual bool OnPreUnzip(const ZipEntry& entry);
  virtual void OnPostUnzip(const ZipEntry& entry);  // the entry's file is written
  virtual void OnFinished(bool result);             // called once, at the end
  BOOST_DESCRIBE_CLASS(UnzipCallback, (Object), (), (), ())
};

}  // namespace client
