#pragma once
#include <boost/atomic/atomic_ref.hpp>
#include <map>
#include <string>
#include <vector>

#include "client/core/lua/lua.h"

// A directory of all classes, records and enums that Lua reaches, with their members. It doesn't
// depend on any Lua state.
namespace client::lua {

// What Lua finds under one name of an object or a class table.
struct Member {
  std::string name;
  std::vector<Method*> methods;  // the overloads of a method
  Method* get = nullptr;
  Method* set = nullptr;
  const Field* field = nullptr;
  const engine::Limit* limit = nullptr;  // what the number of a property can mean
};
using Members = std::map<std::string, Member, std::less<>>;

// A class or interface that an object can be seen as.
struct Ancestor {
  Class* cls;
  ptrdiff_t offset;  // the place of the class's part, from the counted object on
};

struct Details {
  std::string name;
  std::vector<Field> own;
  std::vector<Field> callbacks;  // the class's own callbacks, also those that Lua doesn't see
  std::vector<Field> working;    // private fields that Lua knows by names of its own
  std::vector<Base> bases;
  std::vector<Constant> constants;
  std::span<const engine::Limit> limits;  // of fields, also of those that Lua knows as properties
  std::vector<Method*> methods;
  const std::type_info* cpp = nullptr;
  bool isObject = false;
  ptrdiff_t objectOffset = 0;
  engine::Ref<engine::Object> (*create)() = nullptr;
  const Type* type = nullptr;            // the type of a record or enum; null for objects
  const Operators* operators = nullptr;  // the operators of a value type, or null

  // The rest is worked out from the description at first use, maybe by a worker. Offsets of an
  // object's fields count from the counted object.
  std::atomic<bool> flat = false;  // the members below have been worked out
  std::vector<Field> fields, workingFields;
  std::vector<Ancestor> ancestors;  // the class itself, then its bases
  bool fromTable = false;           // a Lua table can become an object of this class
  Members members, statics;
};

// Takes in classes that were described since the last call. Each new Lua state begins with it.
void refreshDirectory();

Class* findClass(std::string_view name);
std::vector<std::string> classNames();
// Whether classes lie below a name, which ends in a dot or is empty.
bool isNamespace(std::string_view prefix);
const Details& detailsOf(Class& cls);
// The class of an object, or its nearest base that the directory knows.
Class& classOfObject(const engine::Object& object);
// Where an object's part of the wanted class begins; null when the object isn't of that class.
void* castObject(engine::Object& object, Class& known, const Class& wanted);
// Finds the body of a method that objects of the class have, by a name such as "Name", "Name#2",
// "get_Name" or "new". Static methods and constructors are found in the class itself or its
// template bases. A handler of the engine is also found by its name in the rules.
Method* findBody(Class& cls, std::string_view name);
std::string fullName(const Method& method);
const char* fieldName(int nameId);

// The fields of a record; quick once they were asked for.
inline const std::vector<Field>& quickFieldsOf(const Type& record) {
  const Details* details = boost::atomic_ref(record.cls->details).load();
  return details && details->flat ? details->fields : fieldsOf(record);
}

}  // namespace client::lua
