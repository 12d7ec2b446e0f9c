#pragma once

#include "QVFB.h"

/// Stands in for the social network in the simulator. Whoever develops the game logs in as one of three users, and
/// chooses in an alert whether a post is made. What it doesn't know it prints, and never answers.
class DummyQVFB final : public SocialNetwork {
 public:
  void login(const SocialLoginParams& params = {}) override;
  void logout(const SocialCallback& callback = {}) override;
  bool isLoggedIn() const override { return currentUser.has_value(); }
  bool didLogin() override;
  void getPicture(const PictureParams&) override {}

  void makeRequest(SocialRequest request) override;

 protected:
  bool hasPermissionsForRequest(const std::string&) const override { return true; }

 private:
  void setCurrentUser(std::optional<std::size_t> user);
  void saveCurrentUser(std::optional<std::size_t> user);
  void answerGraph(const SocialRequest& request);
  void confirmPost(const SocialRequest& request);

  std::optional<std::size_t> currentUser;  ///< from 1
};
