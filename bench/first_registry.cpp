// Prints the seconds that the first registry of a process takes with its response texts. Unlike later ones, it makes
// the record of every class and touches their code for the first time.
#include <chrono>
#include <iostream>

#include "net/messages/message_code_manager.h"
#include "protocol/serializer.h"

int main() {
  const auto start = std::chrono::steady_clock::now();
  const Tabrine::Core::Serializer registry;
  const QuarnCore::Protocol::MessageCodeManager texts(registry);
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
  std::cout << taken.count() << "\n";
}
