#pragma once

namespace QuarnCore {

// Makes templates, scenes and zone messages known to names in files and streams, and all that StartTrigger does. The
// factory's codecs and the loader call it; only the first call does anything.
void StartZoneData();

}  // namespace QuarnCore
