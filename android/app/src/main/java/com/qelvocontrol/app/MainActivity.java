package com.qelvocontrol.app;

import android.content.Intent;
import android.content.pm.ActivityInfo;
import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    /** To whoever comes back, Android tells again of the link or the push that the app was once opened by. */
    @Override
    protected void onCreate(Bundle savedInstanceState) {
        boolean isFromHistory = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (isFromHistory || savedInstanceState != null) setIntent(new Intent(Intent.ACTION_MAIN));
        super.onCreate(savedInstanceState);
    }

    /** The plug-in that turns the screen for wide pages knows one side only; the phone may be held on either. */
    @Override
    public void setRequestedOrientation(int orientation) {
        boolean isWide = orientation == ActivityInfo.SCREEN_ORIENTATION_LANDSCAPE;
        super.setRequestedOrientation(isWide ? ActivityInfo.SCREEN_ORIENTATION_SENSOR_LANDSCAPE : orientation);
    }
}
