#pragma once

#include <span>

#include "model/items/module_components.h"
#include "model/items/stat_range.h"
#include "practice/practice_stock.h"

namespace game {

/// What the practice server sells and gives.
struct PracticeItem {
  enum Kinds { Hull, Weapon, HullPaint, WeaponPaint, Ammunition, Container, Module, Boost };
  enum Sales { NotOnSale, OnSale, OnSaleToday };
  static constexpr EntityId FirstModule = 110;
  static constexpr EntityId Plate = FirstModule, Loader = 111, FieldRepair = 112, RapidFire = 113, Shield = 134,
                            Mine = 135, Jump = 136, Blast = 137, Drone = 138;
  static constexpr int ModuleLevels = 5;

  EntityId Id = 0;  // on the market
  const char *Name = "", *Icon = "";
  Kinds Kind = {};
  int Price = 0, UsualPrice = 0;   // which the special costs at other times
  int OwnedCount = 0;              // at the beginning
  const char* Model = "";          // a word in the names of its prefabs
  float Strength = 0, Second = 0;  // armour and m/s of a hull; damage of a weapon, and the seconds until its next shot
  const char *About = "", *Bonus = "";
  int Grade = 0, Level = 0;  // that the player needs
  Sales Sale = {};

  // Modules only. Those without a pause are passive: they have no key.
  Kinds Slot = Hull;     // or Weapon: the part whose slots the module fits
  const char* Key = "";  // the module's icon in a battle, and the end of its hint's key "hudSlot."
  float Pause = 0;       // seconds until the next use
  bool IsActive() const { return Pause > 0; }

  StatRange Range() const {
    return {.Minimum = Strength, .Maximum = Strength * 1.5f};
  }  // with all modules at their best
  StatRecord ModuleStat() const;
  int ModuleNumber() const;  // its place among the modules, from 0
  static std::span<const PracticeItem> All();
  static const PracticeItem* Find(EntityId id);
  static const PracticeItem& Get(EntityId id);  // KeyNotFoundError
};

}  // namespace game
