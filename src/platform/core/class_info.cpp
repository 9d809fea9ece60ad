#include "platform/core/class_info.h"

#include <cxxabi.h>

#include <cstdlib>
#include <cstring>
#include <deque>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "platform/core/errors.h"

namespace platform {
namespace {

struct ClassTable {
  std::unordered_map<const std::type_info*, ClassInfo*> ByAddress;  // fast look-up; a class can have several addresses
  std::unordered_map<std::type_index, ClassInfo*> ByType;           // for classes with several addresses
  std::unordered_map<std::string_view, ClassInfo*> ByName;
  std::unordered_map<std::int64_t, ClassInfo*> ByUid;
  std::deque<ClassInfo*> All;
};

ClassTable& Table() {
  static auto* table = new ClassTable;  // never destroyed: classes are looked up until the program ends
  return *table;
}

/// "game::Outer::Inner<ns::X>" gives "Inner<ns::X>".
std::string_view BareName(const std::type_info& type) {
  int status = 0;
  const char* full = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string_view name = status == 0 ? full : type.name();  // points into the type's own name, which is never freed
  std::size_t start = 0;
  int depth = 0;
  for (std::size_t i = 0; i + 1 < name.size(); ++i) {
    if (name[i] == '<' || name[i] == '(') ++depth;
    if (name[i] == '>' || name[i] == ')') --depth;
    if (depth == 0 && name[i] == ':' && name[i + 1] == ':') start = i + 2;
  }
  return name.substr(start);
}

bool DerivesFrom(const ClassInfo& type, const ClassInfo& base) {
  if (&type == &base) return true;
  for (const ClassInfo* parent : type.DirectBases()) {
    if (DerivesFrom(*parent, base)) return true;
  }
  return false;
}

}  // namespace

ClassInfo& FindClass(const std::type_info& type) {
  ClassTable& table = Table();
  auto [place, isNew] = table.ByAddress.try_emplace(&type);
  if (!isNew) return *place->second;
  // A class in an unnamed namespace has one address, and other classes can have the same name.
  const bool isUnnamed = std::strstr(type.name(), "_GLOBAL__N_") != nullptr;
  ClassInfo*& info = isUnnamed ? place->second : table.ByType[type];
  if (!info) {
    info = new ClassInfo(type, BareName(type), static_cast<unsigned>(table.All.size()));
    table.All.push_back(info);
  }
  return *(place->second = info);
}

void RegisterClass(ClassInfo& info) {
  Table().ByName.try_emplace(info.Name, &info);
  if (info.Uid != 0) Table().ByUid.try_emplace(info.Uid, &info);
}

unsigned ClassCount() { return static_cast<unsigned>(Table().All.size()); }

const ClassInfo& ClassAt(unsigned index) { return *At(Table().All, index); }

namespace {

enum class Answer : char { Unknown, No, Yes };
// Cached results of ClassInfo::Is, by the indexes of the class and of the base. Never freed, because classes are looked
// up until the program ends.
constinit std::span<std::vector<Answer>> answers;

[[gnu::noinline]] bool Remember(unsigned type, unsigned base, bool isDerived) {
  static auto& rows = *new std::vector<std::vector<Answer>>;
  rows.resize(ClassCount());
  rows[type].resize(ClassCount());
  rows[type][base] = isDerived ? Answer::Yes : Answer::No;
  answers = rows;
  return isDerived;
}

}  // namespace

std::vector<const ClassInfo*> ClassInfo::DirectBases() const {
  std::vector<const ClassInfo*> bases;
  if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(&Rtti)) {
    bases.push_back(&FindClass(*one->__base_type));
  } else if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(&Rtti)) {
    for (unsigned i = 0; i < many->__base_count; ++i) bases.push_back(&FindClass(*many->__base_info[i].__base_type));
  }
  return bases;
}

bool ClassInfo::Is(const ClassInfo& base) const {
  if (Index < answers.size() && base.Index < answers[Index].size()) {
    if (Answer known = answers[Index][base.Index]; known != Answer::Unknown) return known == Answer::Yes;
  }
  return Remember(Index, base.Index, DerivesFrom(*this, base));
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
  auto found = Table().ByName.find(name);
  return found == Table().ByName.end() ? nullptr : found->second;
}

const ClassInfo* ClassInfo::FindUid(std::int64_t uid) {
  auto found = Table().ByUid.find(uid);
  return found == Table().ByUid.end() ? nullptr : found->second;
}

Described* ClassInfo::Create() const {
  if (!Make) throw InvalidOperationError("class " + std::string(Name) + " is not registered for creation");
  return Make();
}

}  // namespace platform
