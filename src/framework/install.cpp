#include "framework/install.h"

#include "framework/engine/engine.h"

namespace game {
namespace {

std::vector<Installers::Entry>& Entries() {
  static auto& entries = *new std::vector<Installers::Entry>;
  return entries;
}

}  // namespace

Installers::Line::Line(Entry entry) { Entries().push_back(entry); }

std::vector<Installers::Entry> Installers::ListOf(std::string_view list) {
  std::vector<Entry> found;
  for (const Entry& entry : Entries()) {
    if (entry.List == list) found.push_back(entry);
  }
  std::stable_sort(found.begin(), found.end(), [](const Entry& a, const Entry& b) {
    return a.Number != b.Number ? a.Number < b.Number : a.Name < b.Name;
  });
  return found;
}

void Installers::Run(std::string_view list, IEngineService& engine) {
  for (const Entry& entry : ListOf(list)) entry.Install(engine);
}

std::vector<std::string> Installers::Lists() {
  std::set<std::string> lists;
  for (const Entry& entry : Entries()) lists.emplace(entry.List);
  return {lists.begin(), lists.end()};
}

void Installers::Register(IEngineService& engine, EntityLookup* system) {
  engine.RegisterSystem(std::unique_ptr<EntityLookup>(system));
}

}  // namespace game
