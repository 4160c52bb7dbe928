#include "client/core/lua/directory.h"

#include <cxxabi.h>

#include <cctype>
#include <cstring>
#include <mutex>
#include <ranges>
#include <set>
#include <typeindex>

#include "client/core/lua/working_field.h"
#include "engine/base/entity.h"

#ifdef _LIBCPP_VERSION  // libc++ has these classes too, but declares them nowhere
namespace __cxxabiv1 {
struct __class_type_info : std::type_info {
  ~__class_type_info() override;
};
struct __si_class_type_info : __class_type_info {
  ~__si_class_type_info() override;
  const __class_type_info* __base_type;
};
struct __base_class_type_info {
  const __class_type_info* __base_type;
  long __offset_flags;
  bool __is_virtual_p() const { return __offset_flags & 1; }
  bool __is_public_p() const { return __offset_flags & 2; }
  ptrdiff_t __offset() const { return __offset_flags >> 8; }
};
struct __vmi_class_type_info : __class_type_info {
  ~__vmi_class_type_info() override;
  unsigned __flags, __base_count;
  __base_class_type_info __base_info[1];
};
}  // namespace __cxxabiv1
#endif

namespace client::lua {
namespace {

constinit Method* joinedMethods = nullptr;
constinit Exposed* joinedTypes = nullptr;
constinit JoinedField* joinedFields = nullptr;

// Guards the descriptions of types: workers that compare, convert or format values read them, too.
std::recursive_mutex& descriptions() {
  static std::recursive_mutex mutex;
  return mutex;
}

struct Directory {
  std::map<std::string, Class*, std::less<>> names;
  std::map<std::type_index, Class*> byCpp;
  std::unordered_map<const std::type_info*, Class*> ofObjects;
  std::map<std::pair<const std::type_info*, const Class*>, std::optional<ptrdiff_t>> undescribed;
  // Extension methods, by the class that they serve.
  std::map<Class*, std::vector<Method*>> extensions;
  std::set<const Type*> visited;
  std::map<std::string_view, int> nameIds;
  std::vector<const char*> fieldNames{""};
};
Directory& directory() {
  static auto* all = new Directory;  // never deleted, since static destructors may still ask for it
  return *all;
}

int nameIdOf(const char* name) {
  auto [at, isNew] = directory().nameIds.emplace(name, directory().fieldNames.size());
  if (isNew) directory().fieldNames.push_back(name);
  return at->second;
}

bool isCallback(const Type& type) {
  return type.kind == Kind::Callback || type.kind == Kind::Listeners;
}

bool isTemplate(const Details& details) { return details.name.find('<') != std::string::npos; }

Details& make(Class& cls) {
  if (!cls.details) {
    auto* fresh = new Details;
    fresh->name = cls.name();
    boost::atomic_ref(cls.details) = fresh;
  }
  return *cls.details;
}

void enter(Class& cls) {
  Details& details = make(cls);
  if (isTemplate(details) || details.name == "engine.Object") return;
  directory().names.emplace(details.name, &cls);
}

void visit(const Type& type);

void visitClass(Class& cls, void (*describe)(Class&)) {
  Details& details = make(cls);
  if (!details.cpp) describe(cls);
  enter(cls);
  for (const Field& field : details.own) {
    if (field.type) visit(*field.type);
  }
  for (const Base& base : details.bases) {
    if (!make(*base.cls).cpp) visitClass(*base.cls, base.describe);
  }
  if (details.isObject) directory().byCpp.emplace(*details.cpp, &cls);
}

void visit(const Signature& signature) {
  visit(*signature.result);
  for (size_t i = 0; i < signature.count; ++i) visit(*signature.parameters[i].type);
}

// Adds a type to the directory. Records and enums are reached through whatever mentions them.
void visit(const Type& type) {
  if (!directory().visited.insert(&type).second) return;
  if (type.describe) {
    if (type.kind != Kind::Object) make(*type.cls).type = &type;
    visitClass(*type.cls, type.describe);
  }
  if (type.element) visit(*type.element);
  if (type.key) visit(*type.key);
  if (type.kind == Kind::Callback) visit(*type.with<CallbackOperations>().signature);
  if (type.kind == Kind::Listeners) visit(*type.with<ListenerOperations>().callback);
  if (type.kind == Kind::Tuple) {
    auto& parts = type.with<TupleOperations>();
    for (size_t i = 0; i < parts.count; ++i) visit(*parts.types[i]);
  }
}

// Tells a property's getter, 1, from its setter, 2. They share one name and number; other methods
// have 0.
int roleOf(Sort sort) {
  if (sort == Sort::Get || sort == Sort::StaticGet) return 1;
  return sort == Sort::Set || sort == Sort::StaticSet ? 2 : 0;
}

// Adds a method to its class. False when another method of the class has that name and number
// already.
bool addMethod(Method& method) {
  visitClass(*method.cls, method.describeClass);
  std::vector<Method*>& methods = method.cls->details->methods;
  for (const Method* other : methods) {
    if (other->number == method.number && std::strcmp(other->name, method.name) == 0 &&
        roleOf(other->sort) == roleOf(method.sort)) {
      return false;
    }
  }
  methods.push_back(&method);
  visit(*method.signature);
  if (method.sort == Sort::Extension && method.signature->count > 0) {
    Class* served = method.signature->parameters[0].type->cls;
    if (served) directory().extensions[served].push_back(&method);
  }
  return true;
}

void place(std::vector<Method*>& overloads, Method& method) {
  for (Method*& present : overloads) {
    if (present->number == method.number) {
      present = &method;  // the derived class overrides the method
      return;
    }
  }
  overloads.push_back(&method);
  std::sort(overloads.begin(), overloads.end(),
            [](const Method* a, const Method* b) { return a->number < b->number; });
}

bool isStatic(Sort sort) {
  return sort == Sort::Static || sort == Sort::StaticGet || sort == Sort::StaticSet ||
         sort == Sort::Extension || sort == Sort::Constructor;
}

// The limit of the field behind a property, which has its name and an underscore.
const engine::Limit* limitOfProperty(const Method& method) {
  for (const engine::Limit& limit : make(*method.cls).limits) {
    if (limit.field == std::string(method.name) + "_") return &limit;
  }
  return nullptr;
}

// The member that a method of a class belongs to. A method stands beside its overloads, but covers
// what farther classes have by its name, and so does a property.
void addMember(Details& details, Method& method) {
  const bool isProperty = roleOf(method.sort) != 0;
  Members& members = isStatic(method.sort) ? details.statics : details.members;
  Member& member = members[method.name];
  if (isProperty == !member.methods.empty()) member = {};
  member.name = method.name;
  switch (method.sort) {
    case Sort::Get:
    case Sort::StaticGet: member.get = &method; break;
    case Sort::Set:
    case Sort::StaticSet:
      member.set = &method;
      member.limit = limitOfProperty(method);
      break;
    default: place(member.methods, method);
  }
}

void addMember(Details& details, const Field& field) {
  Members& members = field.fixed ? details.statics : details.members;
  members[field.name] = {field.name, {}, nullptr, nullptr, &field};
}

void addAncestors(Details& details, Class& cls, ptrdiff_t offset) {
  for (const Ancestor& known : details.ancestors) {
    if (known.cls == &cls) return;
  }
  details.ancestors.push_back({&cls, offset});
  for (const Base& base : make(cls).bases) addAncestors(details, *base.cls, offset + base.offset);
}

// Whether Lua can make the object from a table. Scene objects, assets and managers are no mere
// data, and can't be made that way.
bool isFromTable(const Details& details) {
  return details.create && !details.statics.contains("Instance") &&
         std::any_of(details.fields.begin(), details.fields.end(),
                     [](const Field& field) { return !field.fixed; }) &&
         std::none_of(
             details.ancestors.begin(), details.ancestors.end(),
             [](const Ancestor& ancestor) { return ancestor.cls == &classOf<engine::Entity>; });
}

// Handlers of the engine begin with a small letter. The rules call and replace them like all
// methods, with a capital letter, but know these by names of their own.
constexpr std::pair<std::string_view, std::string_view> namedByRules[] = {
    {"buildMesh", "OnPopulateMesh"},
    {"layOutHorizontally", "SetLayoutHorizontal"},
    {"layOutVertically", "SetLayoutVertical"},
    {"calculateWidths", "CalculateLayoutInputHorizontal"},
    {"calculateHeights", "CalculateLayoutInputVertical"},
};
std::string withFirst(int (*letterCase)(int), std::string_view name) {
  std::string changed(name);
  if (!changed.empty()) changed[0] = static_cast<char>(letterCase(changed[0]));
  return changed;
}
std::string handlerOf(std::string_view nameInRules) {
  for (auto [handler, name] : namedByRules) {
    if (name == nameInRules) return std::string(handler);
  }
  return withFirst(std::tolower, nameInRules);
}
void addNamesInRules(Members& members) {
  for (const auto& [name, member] : Members(members)) {
    if (!member.methods.empty()) members.try_emplace(withFirst(std::toupper, name), member);
  }
  for (auto [handler, name] : namedByRules) {
    auto member = members.find(handler);
    if (member != members.end()) members.try_emplace(std::string(name), member->second);
  }
}

// The fields of a class and of its bases, each from its place in the whole object. Bases come first.
void gatherFields(Details& details) {
  for (const Ancestor& ancestor : std::views::reverse(details.ancestors)) {
    for (Field field : make(*ancestor.cls).own) {
      if (!field.type) continue;
      field.offset += ancestor.offset;
      field.nameId = nameIdOf(field.name);
      details.fields.push_back(field);
    }
    for (Field field : make(*ancestor.cls).working) {
      if (!field.fixed) field.offset += ancestor.offset;
      details.workingFields.push_back(field);
    }
  }
}

// Works out all that a class has, inherited members included.
void flatten(Class& cls) {
  Details& details = make(cls);
  addAncestors(details, cls, details.isObject ? -details.objectOffset : 0);
  gatherFields(details);
  auto field = details.fields.begin(), working = details.workingFields.begin();
  // Bases come first, since what a nearer class has by a name covers what they have.
  for (const Ancestor& ancestor : std::views::reverse(details.ancestors)) {
    const Details& own = make(*ancestor.cls);
    for (size_t i = own.working.size(); i > 0; --i) addMember(details, *working++);
    for (const Field& one : own.own) {
      if (one.type) addMember(details, *field++);
    }
    for (Method* method : own.methods) {
      // Constructors belong to one class only.
      if (method->sort != Sort::Constructor || ancestor.cls == &cls) addMember(details, *method);
    }
    auto extensions = directory().extensions.find(ancestor.cls);
    if (extensions == directory().extensions.end()) continue;
    for (Method* method : extensions->second) {
      Member& member = details.members[method->name];
      member.name = method->name;
      place(member.methods, *method);
    }
  }
  addNamesInRules(details.members);
  details.fromTable = isFromTable(details);
  details.flat = true;
}

// The nearest base of a class that the directory knows, found by the compiler's own record of
// bases.
Class* nearest(const std::type_info& type) {
  auto known = directory().byCpp.find(type);
  if (known != directory().byCpp.end()) return known->second;
  if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
    return nearest(*single->__base_type);
  }
  if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    for (unsigned i = 0; i < several->__base_count; ++i) {
      if (Class* found = nearest(*several->__base_info[i].__base_type)) return found;
    }
  }
  return nullptr;
}

// Where a class's part begins in an object, found by the compiler's record of bases.
std::optional<ptrdiff_t> findPart(const std::type_info& type, const std::string& name) {
  if (nameInLua(engine::typeName(type)) == name) return 0;
  if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
    return findPart(*single->__base_type, name);
  }
  if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    for (unsigned i = 0; i < several->__base_count; ++i) {
      const abi::__base_class_type_info& base = several->__base_info[i];
      if (!base.__is_public_p() || base.__is_virtual_p()) continue;
      if (auto part = findPart(*base.__base_type, name)) return *part + base.__offset();
    }
  }
  return std::nullopt;
}

// Casts an object to an interface or an inner class, which no description names.
void* castUndescribed(engine::Object& object, const Class& wanted) {
  std::lock_guard lock(descriptions());
  auto [part, isNew] = directory().undescribed.try_emplace({&typeid(object), &wanted});
  if (isNew) part->second = findPart(typeid(object), wanted.name());
  return part->second ? static_cast<char*>(dynamic_cast<void*>(&object)) + *part->second : nullptr;
}

}  // namespace

void join(Method& method) {
  method.next = joinedMethods;
  joinedMethods = &method;
}
void join(Exposed& exposed) {
  static std::set<const Exposed*> known;  // several lines may expose the same class
  if (!known.insert(&exposed).second) return;
  exposed.next = joinedTypes;
  joinedTypes = &exposed;
}

void join(JoinedField& field) {
  field.next = joinedFields;
  joinedFields = &field;
}

void refreshDirectory() {
  std::lock_guard lock(descriptions());
  if (!joinedMethods && !joinedTypes) return;
  visitClass(classOf<engine::Object>, &describeFields<engine::Object>);
  while (Exposed* exposed = std::exchange(joinedTypes, joinedTypes ? joinedTypes->next : nullptr)) {
    if (exposed->type->describe) {
      visit(*exposed->type);
    } else {
      visitClass(*exposed->cls, exposed->describe);
    }
    if (exposed->operators) make(*exposed->cls).operators = exposed->operators;
  }
  while (JoinedField* joined =
             std::exchange(joinedFields, joinedFields ? joinedFields->next : nullptr)) {
    visitClass(*joined->cls, joined->describe);
    Details& details = make(*joined->cls);
    details.working.push_back(joined->field);
    if (isCallback(*joined->field.type)) details.callbacks.push_back(joined->field);
    visit(*joined->field.type);
  }
  std::string twins;
  while (Method* method =
             std::exchange(joinedMethods, joinedMethods ? joinedMethods->next : nullptr)) {
    if (!addMethod(*method)) {
      twins += "\n  " + fullName(*method) + " #" + std::to_string(method->number);
    }
  }
  directory().ofObjects.clear();
  if (!twins.empty()) {
    throw engine::Error(
        "Two methods have one name and number; LUA_METHOD_N(2, ...) tells them apart:" + twins);
  }
}

Class* findClass(std::string_view name) {
  std::lock_guard lock(descriptions());
  auto found = directory().names.find(name);
  return found == directory().names.end() ? nullptr : found->second;
}

std::vector<std::string> classNames() {
  std::vector<std::string> names;
  for (const auto& [name, cls] : directory().names) names.push_back(name);
  return names;
}

bool isNamespace(std::string_view prefix) {
  std::lock_guard lock(descriptions());
  auto next = directory().names.lower_bound(prefix);
  return next != directory().names.end() && next->first.starts_with(prefix);
}

const Details& detailsOf(Class& cls) {
  const Details* present = boost::atomic_ref(cls.details).load();
  if (present && present->flat) return *present;
  std::lock_guard lock(descriptions());
  if (!make(cls).flat) flatten(cls);
  return *cls.details;
}

const std::vector<Field>& fieldsOf(const Type& record) {
  std::lock_guard lock(descriptions());
  Details& details = make(*record.cls);
  if (!details.cpp) {
    details.type = &record;
    visitClass(*record.cls, record.describe);
  }
  return detailsOf(*record.cls).fields;
}

const std::vector<Constant>& constantsOf(const Type& enumeration) {
  std::lock_guard lock(descriptions());
  visit(enumeration);
  return make(*enumeration.cls).constants;
}

Class& classOfObject(const engine::Object& object) {
  const std::type_info& type = typeid(object);
  Class*& known = directory().ofObjects[&type];
  if (!known) known = nearest(type);
  if (!known) known = &classOf<engine::Object>;
  return *known;
}

void* castObject(engine::Object& object, Class& known, const Class& wanted) {
  for (const Ancestor& ancestor : detailsOf(known).ancestors) {
    if (ancestor.cls == &wanted) return reinterpret_cast<char*>(&object) + ancestor.offset;
  }
  const Details* details = boost::atomic_ref(const_cast<Class&>(wanted).details).load();
  bool isDescribed = details && details->cpp;
  return isDescribed ? nullptr : castUndescribed(object, wanted);
}

namespace {

Method* findExactBody(Class& cls, std::string_view name) {
  std::string_view word = name;
  int number = 1;
  if (size_t mark = name.find('#'); mark != std::string_view::npos) {
    word = name.substr(0, mark);
    number = std::atoi(std::string(name.substr(mark + 1)).c_str());
  }
  const Details& details = detailsOf(cls);
  for (Method* method : details.methods) {
    bool get = method->sort == Sort::Get || method->sort == Sort::StaticGet;
    bool set = method->sort == Sort::Set || method->sort == Sort::StaticSet;
    std::string_view wanted = word;
    if (get || set) {
      if (!word.starts_with(get ? "get_" : "set_")) continue;
      wanted.remove_prefix(4);
    }
    if (wanted == method->name && number == method->number) return method;
  }
  for (const Base& base : details.bases) {
    Method* method = findExactBody(*base.cls, name);
    if (method && (method->ownBody || isTemplate(make(*base.cls)))) return method;
  }
  return nullptr;
}

}  // namespace

Method* findBody(Class& cls, std::string_view name) {
  Method* exact = findExactBody(cls, name);
  return exact ? exact : findExactBody(cls, handlerOf(name));
}

// The name of a public field in the rules. Where it is a word of C++, such as `auto`, the field
// ends in an underscore, which the rules leave out.
const char* nameInRules(const char* field) {
  std::string_view name = field;
  if (!name.ends_with('_')) return field;
  static std::set<std::string, std::less<>> names;
  return names.emplace(name.substr(0, name.size() - 1)).first->c_str();
}

std::string fullName(const Method& method) { return make(*method.cls).name + "." + method.name; }

const char* fieldName(int nameId) {
  std::lock_guard lock(descriptions());
  return directory().fieldNames[nameId];
}

void Class::setFields(std::initializer_list<Field> own, std::initializer_list<Base> bases,
                      std::initializer_list<Field> hidden) {
  Details& details = make(*this);
  details.own = own;
  for (Field& field : details.own) field.name = nameInRules(field.name);
  details.bases = bases;
  details.callbacks = hidden;
  std::copy_if(own.begin(), own.end(), std::back_inserter(details.callbacks),
               [](const Field& field) {
                 if (!field.type || field.fixed) return false;
                 return isCallback(*field.type);
               });
}
void Class::setCpp(const std::type_info& cpp) { make(*this).cpp = &cpp; }
void Class::setObject(ptrdiff_t objectOffset, engine::Ref<engine::Object> (*create)()) {
  Details& details = make(*this);
  details.isObject = true;
  details.objectOffset = objectOffset;
  details.create = create;
}
void Class::setConstants(std::initializer_list<Constant> constants) {
  make(*this).constants = constants;
}
void Class::setLimits(std::span<const engine::Limit> limits) { make(*this).limits = limits; }

}  // namespace client::lua
