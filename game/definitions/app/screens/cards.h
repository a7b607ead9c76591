// Screens of cards: the box, the bank, helpers and notifications.
#pragma once

#include "game/definitions/app/screens.h"

SCREENS(Cards, FAVORITE{12}, CARD_BOX_TOP{71}, CARD_BOX_SALE{72}, CARD_BOX_POSSESSION{73}, CARD_BANK_TOP{74},
        CARD_BANK_DEPOSIT{75}, CARD_BANK_WITHDRAW{76}, CARD_BANK_SALE{77}, CARD_BOX_HELPER_LIST{88},
        CARD_BOX_HELPER_EDIT{89}, CARD_BOX_EVENT_NOTIFICATION{90}, CARD_BOX_EVENT_NOTIFICATION_DETAIL{91},
        ADD_MAX_BOX_SLOT{138});
