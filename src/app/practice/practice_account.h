#pragma once

#include "framework/framework.h"
#include "framework/make.h"
#include "services/crypto/ciphers.h"

namespace game {

/// What the practice server knows of a person. Nothing goes to disk: it lasts as long as the server runs.
class PracticeAccount {
 public:
  static std::shared_ptr<PracticeAccount> Of(std::string_view name);  // a new one for a new name
  static std::vector<Bytes> PasswordsOf(std::string_view name);
  static bool IsTaken(std::string_view name);  // by an account or by one of the other players

  std::string Name;
  std::vector<Bytes> Passwords;  // their hashes: each of them is right. None: PracticeAccess::Password

  /// `Make`, but once for each account: at the next sign-in it is the same object, with all that has changed in it.
  template <class T>
  std::shared_ptr<T> Kept(const std::function<void(T&)>& begin, EntityId of) {
    std::shared_ptr<void>& kept = all[{&platform::ClassOf<T>(), of}];
    if (!kept) kept = Make<T>(begin);
    return std::static_pointer_cast<T>(kept);
  }

 private:
  std::map<std::pair<const platform::ClassInfo*, EntityId>, std::shared_ptr<void>> all;
};

}  // namespace game
