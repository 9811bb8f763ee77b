#pragma once

// Chosen by App/Edition of "vel.ini": "broker", "broker2" or "quote". Any other word means the first.
enum class Edition {
    Broker,   // the login to the broker is the program's login
    Broker2,  // Broker with the broker's other set of order views
    Quote,    // the user logs in to the quote service, and cannot trade
};

Edition GetEdition();
