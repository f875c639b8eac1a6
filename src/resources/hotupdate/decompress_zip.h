#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "resources/assets/names.h"

namespace AssetMgr::HotUpdate {

// One run that extracts packages into the local cache, strictly one after another. Only after the last one are the
// downloads and the pending plan removed, so that a run that is killed can go on. Main thread only.
class DecompressZip : public std::enable_shared_from_this<DecompressZip> {
 public:
  using OnSucc = std::function<void()>;
  using OnFail = std::function<void(const std::string& errorText)>;

  DecompressZip(std::vector<std::string> zipFullPathList, OnSucc onSucc, OnFail onFail)
      : _zipFullPathList(std::move(zipFullPathList)), _onSucc(std::move(onSucc)), _onFail(std::move(onFail)) {}

  // Once, when the owner holds the run: its callbacks may come inside this call. An empty list succeeds at once.
  void Start() { ContinueErrorDecompress(); }
  // After a failure the run waits for this, and then takes the failed zip up again from its first entry. Once the game
  // has started that fails, too: the next start does it.
  void ContinueErrorDecompress();
  // No further zip is begun, nothing is removed and nobody is called.
  void Abandon() { abandoned_ = true; }

 private:
  void DecompressCurrent();
  void OneDecompressComplete(const std::exception_ptr& exception);
  void Fail(const std::string& errorText);

  const std::vector<std::string> _zipFullPathList;
  const OnSucc _onSucc;
  const OnFail _onFail;
  size_t current_ = 0;
  bool waits_ = true;  // to be started, or told to go on
  bool abandoned_ = false;
};

}  // namespace AssetMgr::HotUpdate
