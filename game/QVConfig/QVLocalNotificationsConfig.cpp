#include "GameConfiguration.h"

QVLocalNotificationsConfig localNotifications() {
  return {.descriptions = {
              {kBasicLocalNotification, {.alert = "Come and play zIzivud Wendrel!", .badge = 0, .sound = "default"}},
              {"GiftsLocalNotification",
               {.alert = "Pew!! You now have 5 lives. Come and play!", .badge = 0, .sound = "default"}},
          }};
}
