#pragma once
// ConsentPackage: the kit's entry to a package that asks for consent. Without one there is nothing to show.

#include <memory>

#include "engine/base/signal.h"

namespace Quillon {

class IConsentPackageImplementation {
 public:
  virtual ~IConsentPackageImplementation() = default;
  virtual bool CanShowSettingsPopup() const = 0;
  virtual void ShowConsentPopup() = 0;
  virtual void ShowSettingsPopup() = 0;
  engine::Signal<bool> OnCanShowSettingsValueChanged;
};

class ConsentPackage {
 public:
  static void SetConsentPackageImplementation(std::shared_ptr<IConsentPackageImplementation> package) { impl = std::move(package); }
  static bool CanShowSettingsPopup() { return impl && impl->CanShowSettingsPopup(); }
  static engine::Signal<bool>* OnCanShowSettingsValueChanged() { return impl ? &impl->OnCanShowSettingsValueChanged : nullptr; }
  static void ShowConsentPopup() {
    if (impl) impl->ShowConsentPopup();
  }
  static void ShowSettingsPopup() {
    if (impl) impl->ShowSettingsPopup();
  }

 private:
  static inline std::shared_ptr<IConsentPackageImplementation> impl;
};

}  // namespace Quillon
