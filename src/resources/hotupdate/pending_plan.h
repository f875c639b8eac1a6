#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "resources/hotupdate/downloads/download_loader_data.h"

// "pending-update.json": the packages of an update, written before the first download and removed after the last
// extraction. Like the list that the update script gives, it is a JSON array of {"path", "md5Hash", "size"}.
namespace AssetMgr::HotUpdate::PendingPlan {

// A FormatError for a text that is no such list. "null" and no text are the empty one.
std::vector<AssetData> ParsePackageList(std::string_view json);
std::string WritePackageList(const std::vector<AssetData>& packages);

// An error when a package has no digest, a path that leads out of the local root or the file of another package.
void Check(const std::vector<AssetData>& packages);
// An error, and no plan, for packages that fail the check, or when the disk has no room for the missing bytes and the
// largest package beside. Deletes first what earlier plans have downloaded and this one doesn't name, and a cache that
// only they could finish.
void Save(const std::vector<AssetData>& packages);
// Removes the plan and all that updates have left: packages, half-written files, and a cache that is no whole release.
void Discard();
// For when the game starts, with an update or without. What is loaded of one stays, and the next start goes on with it.
// Only an update that is all there goes unless a list of this run has named it: the next start would put it in place
// without asking, although it may have been withdrawn. A cache that is no whole release goes, too. On a disk without
// room for what the game saves, no more is loaded, and half-loaded packages go, or all where that isn't enough.
void LeaveForNextStart();
// Whether it was, and no other plan has been saved since. What still loads then is not put in place below the game.
bool IsLeft();
// What he is told who asks for it then.
inline constexpr char kIsLeft[] = "The next start goes on with the update";

// Those of the plan. Empty without a readable one.
std::vector<AssetData> Packages();
// The files of the plan's packages, if all are there, each whole or installed. Empty when one is not, and without a
// readable plan.
std::vector<std::string> PackagesOnDisk();

}  // namespace AssetMgr::HotUpdate::PendingPlan
