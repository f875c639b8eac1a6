#pragma once

namespace QuarnCore::Http {

// Lets the default resource loaders read "http://" and "https://" through WebClient. What is answered with an error
// status counts as not found.
void InstallHttpSource();

}  // namespace QuarnCore::Http
