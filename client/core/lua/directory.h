#pragma once
#include <map>
#include <string>
#include <vector>

#include "client/core/lua/lua.h"

// All classes, records and enums that Lua reaches, with their members, whatever Lua state runs.
namespace client::lua {

// What Lua finds under one name of an object or a class table.
struct Member {
  std::string name;
  std::vector<Method*> methods;  // the overloads
  Method* get = nullptr;
  Method* set = nullptr;
  const Field* field = nullptr;
};
using Members = std::map<std::string, Member, std::less<>>;

// A class or interface that an object can be seen as.
struct Ancestor {
  Class* cls;
  ptrdiff_t offset;  // from the counted object
};

struct Details {
  std::string name;
  std::vector<Field> own;
  std::vector<Field> callbacks;  // own ones, also those that Lua doesn't see
  std::vector<Field> working;    // private ones that Lua knows by a name of its own
  std::vector<Base> bases;
  std::vector<Constant> constants;
  std::vector<Method*> methods;
  const std::type_info* cpp = nullptr;
  bool isObject = false;
  ptrdiff_t objectOffset = 0;
  engine::Ref<engine::Object> (*create)() = nullptr;
  const Type* type = nullptr;            // of records and enums
  const Operators* operators = nullptr;  // of value types

  // Worked out from the above at first use, maybe by a worker. Fields of objects count from the
  // counted object.
  std::atomic<bool> flat = false;  // all of these stand
  std::vector<Field> fields, workingFields;
  std::vector<Ancestor> ancestors;  // the class itself first
  bool fromTable = false;           // a Lua table can become one
  Members members, statics;
};

// Takes in what has joined since the last call. Each new state begins with it.
void refreshDirectory();

Class* findClass(std::string_view name);
std::vector<std::string> classNames();
// Whether classes lie below this name, which ends in a dot or is empty.
bool isNamespace(std::string_view prefix);
const Details& detailsOf(Class& cls);
// The nearest known class of an object.
Class& classOfObject(const engine::Object& object);
// Where the object's part of that class begins; null when it is no such object.
void* castObject(engine::Object& object, Class& known, const Class& wanted);
// "Name", "Name#2", "get_Name", "new": the body that objects of the class have. What stands for no object is
// the class's own, or that of its template bases. A handler of the engine is also found by its name in the
// rules.
Method* findBody(Class& cls, std::string_view name);
std::string fullName(const Method& method);
const char* fieldName(int nameId);

// Of a record; quick once it was asked for.
inline const std::vector<Field>& quickFieldsOf(const Type& record) {
  const Details* details = std::atomic_ref(record.cls->details).load();
  return details && details->flat ? details->fields : fieldsOf(record);
}

}  // namespace client::lua
