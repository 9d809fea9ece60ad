#pragma once

#include <span>

#include "model/items/module_components.h"
#include "model/items/stat_range.h"
#include "practice/practice_stock.h"

namespace game {

/// An item that the practice server sells or gives.
struct PracticeItem {
  enum Kinds { Hull, Weapon, HullPaint, WeaponPaint, Ammunition, Spray, Container, Module, Boost };
  enum Sales { NotOnSale, OnSale, OnSaleToday };
  static constexpr EntityId FirstModule = 110;
  static constexpr EntityId Plate = FirstModule, Loader = 111, FieldRepair = 112, RapidFire = 113, Shield = 134,
                            Mine = 135, Jump = 136, Blast = 137, Drone = 138, Camouflage = 141, Strike = 143;
  static constexpr int ModuleLevels = 5;

  EntityId Id = 0;  // on the market
  const char *Name = "", *Icon = "";
  Kinds Kind = {};
  int Price = 0, UsualPrice = 0;   // `UsualPrice` is the price without the discount, or 0
  int OwnedCount = 0;              // in a new account
  const char* Model = "";          // first word in the names of its prefabs
  float Strength = 0, Second = 0;  // hull: armour and speed in m/s; weapon: damage and seconds between two shots
  const char *About = "", *Bonus = "";
  const char* Special = "";  // reason for the list of specials; empty if the item is not in it
  int Grade = 0, Level = 0;  // `Level` is the required level of the player
  Sales Sale = {};
  int Crates = 1;  // containers only: how many usual crates it is worth

  // Modules only. A module without a pause is passive. In a battle, "hudSlot." and `Icon` name the text of its hint.
  Kinds Slot = Hull;  // part that has the slots for this module: Hull or Weapon
  float Pause = 0;    // seconds until the next use
  bool IsActive() const { return Pause > 0; }

  // The maximum is reached with all modules at their highest level.
  StatRange Range() const { return {.Minimum = Strength, .Maximum = Strength * 1.5f}; }
  StatRecord ModuleStat() const;
  int ModuleNumber() const;  // position among the modules, from 0
  static std::span<const PracticeItem> All();
  static const PracticeItem* Find(EntityId id);
  static const PracticeItem& Get(EntityId id);  // throws KeyNotFoundError
};

}  // namespace game
