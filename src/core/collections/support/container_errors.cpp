#include "core/collections/support/container_errors.h"

#include "core/errors.h"

namespace QuarnCore::ContainerErrors {

void IndexOutOfRange() {
  throw ArgumentOutOfRangeError("Index was out of range.");
}
void NegativeCapacity() {
  throw ArgumentOutOfRangeError("Capacity must not be negative.");
}
void WrongLength() {
  throw OverflowError("Length of an array is negative or too large.");
}
void MissingArgument() {
  throw ArgumentNullError("Argument must not be null.");
}
void MissingKey() {
  throw ArgumentNullError("Key must not be null.");
}
void Empty() {
  throw InvalidOperationError("The collection is empty.");
}
void KeyNotFound() {
  throw KeyNotFoundError("The given key was not present in the map.");
}
void DuplicateKey() {
  throw DuplicateKeyError("An item with the same key has already been added.");
}
void ChangedDuringWalk() {
  throw InvalidOperationError("Collection was modified while it was enumerated.");
}
void NotOneNode() {
  throw ArgumentError("A single node that belongs to no list is expected.");
}
void WrongStep() {
  throw ArgumentOutOfRangeError("A step must be at least 1.");
}

}  // namespace QuarnCore::ContainerErrors
