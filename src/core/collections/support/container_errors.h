#pragma once

// The errors of the containers, thrown out of line so that the containers stay cheap to include and to instantiate.
namespace QuarnCore::ContainerErrors {

[[noreturn]] void IndexOutOfRange();
[[noreturn]] void NegativeCapacity();
[[noreturn]] void WrongLength();
[[noreturn]] void MissingArgument();
[[noreturn]] void MissingKey();
[[noreturn]] void Empty();
[[noreturn]] void KeyNotFound();
[[noreturn]] void DuplicateKey();
[[noreturn]] void ChangedDuringWalk();
[[noreturn]] void NotOneNode();
[[noreturn]] void WrongStep();

}  // namespace QuarnCore::ContainerErrors
