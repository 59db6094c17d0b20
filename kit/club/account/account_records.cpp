#include "kit/club/account/account_records.h"

#include "engine/engine.h"

namespace Quillon {

// The log may be read by others, and whoever knows an account's id and its device could speak for it.
void UserData::print() const {
  UserData shown = *this;
  shown.pseudoId = pseudoId.empty() ? "" : "...";
  engine::Log::Message("UserData\n" + engine::ToJsonText(shown));
}
void SilentSignInData::print() const { engine::Log::Message("SilentSignInData\n" + engine::ToJsonText(*this)); }
void DeleteUserData::print() const {
  const std::string deleted = !successfullyDeleted ? "" : *successfullyDeleted ? "True" : "False";
  engine::Log::Message(engine::Format("DeleteUserData::Status:{0}, Successfully deleted: {1}", status, deleted));
}

}  // namespace Quillon
